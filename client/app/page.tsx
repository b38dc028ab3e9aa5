import { type ComponentType, lazy, Suspense } from 'react';
import { LazyPageFallback } from './LoadingTile';

const failed = new Set<() => void>();

/** "Try Again" fetches the pages anew that could not be fetched. */
export function forgetFailedPages(): void {
  for (const retry of failed) retry();
  failed.clear();
}

/** A screen whose code is fetched when it is first shown: `page(() => import('../orders/OrdersLog'), 'OrdersLog')`. */
export function page<Name extends string, Props extends object = object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
): ComponentType<Props> {
  const fetchPage = (): ComponentType<Props> =>
    lazy<ComponentType<Props>>(async () => {
      try {
        return { default: (await load())[name] };
      } catch (error) {
        failed.add(() => {
          Screen = fetchPage();
        });
        throw error;
      }
    });
  let Screen = fetchPage();

  return props => (
    <Suspense fallback={<LazyPageFallback />}>
      <Screen {...props} />
    </Suspense>
  );
}
