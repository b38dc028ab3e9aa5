import type { ComponentType } from 'react';
import { renewIfOutdated } from './renewal/renewal';
import { createLoadedStore, useStore } from './store';

type Code = ReturnType<typeof createLoadedStore<{ Shown: ComponentType }>>;

/**
 * What the till shows by itself, while nobody waits for it: `banner(() => import('./Offer'), 'Offer')`. Until its code is
 * there its place is empty, also where it cannot be fetched.
 */
export function banner<Name extends string>(load: () => Promise<Record<Name, ComponentType>>, name: Name) {
  const code: Code = createLoadedStore(async () => {
    try {
      return { Shown: (await load())[name] };
    } catch {
      await renewIfOutdated();
      return undefined;
    }
  });
  return () => <Banner code={code} />;
}

function Banner({ code }: { code: Code }) {
  const { value } = useStore(code);
  return value && <value.Shown />;
}
