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

/** Handles what other applications share with this one. Where the platform has no sharing, its code isn't loaded. */
export const IncomingShare = sharedItems === 'unsupported' ? () => null : handlerOf(sharedItems);
