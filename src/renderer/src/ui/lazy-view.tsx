import { type ComponentType, lazy, Suspense, useState } from 'react';

/**
 * A view that loads when it is first shown. Belongs inside an `AreaErrorBoundary`: a load that failed is
 * tried anew when the boundary builds its content again.
 */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;
  const loadOnce = async () => {
    loaded = await load();
    return { default: loaded };
  };
  // biome-ignore lint/correctness/noComponentHookFactories: called where a module loads, never while drawing
  return function LazyView(props: Props) {
    // Once it is here it stands at once: `lazy` would leave the place empty for a moment each time.
    const [View] = useState(() => loaded ?? lazy(loadOnce));
    return (
      <Suspense>
        <View {...props} />
      </Suspense>
    );
  };
}
