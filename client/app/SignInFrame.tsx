import type { ReactNode } from 'react';

/** The screens before the shop opens: a form beside the tiled wall. */
export function SignInFrame({ children, dir }: { children: ReactNode; dir?: 'rtl' }) {
  return (
    <main className="tv-signin" dir={dir}>
      <section className="tv-signin-form">
        <b className="tv-mark">T</b>
        {children}
      </section>
      <div className="tv-wall" />
    </main>
  );
}
