import 'react';

declare module 'react' {
  interface CSSProperties {
    /** The kit's own values, such as --cat for a category's colour. */
    [name: `--${string}`]: string | number | undefined;
  }
}
