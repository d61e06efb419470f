import { Suspense } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { type SharedItems, sharedItems } from '#/device/sharedItems';

const handlerOf = (shared: SharedItems) => {
  const ShareIntentHandler = lazyPart(() => import('../patients/sharedContact/ShareIntentHandler'));
  return () => (
    <Suspense>
      <ShareIntentHandler shared={shared} />
    </Suspense>
  );
};

/** Takes what other applications share. Where nothing can be shared, nothing of it is loaded. */
export const IncomingShare = sharedItems === 'unsupported' ? () => null : handlerOf(sharedItems);
