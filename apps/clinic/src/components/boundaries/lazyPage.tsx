import type { ComponentType } from 'react';
import { lazyContent } from '../lazyPart';
import { ThemedErrorBoundary } from './ThemedSuspenseAndErrorBoundary';

/** A `lazyContent` that fills a page: if it doesn't come, the other pages stay. */
export const lazyPage = <Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) => {
  const Page = lazyContent(load);
  return (props: Props) => (
    <ThemedErrorBoundary>
      <Page {...props} />
    </ThemedErrorBoundary>
  );
};
