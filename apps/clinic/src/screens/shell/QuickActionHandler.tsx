import { useValue } from '@legendapp/state/react';
import { type Href, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { clearScreens } from '#/components/layers/clearScreens';
import { createLogger } from '#/library/logging/createLogger';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { pendingQuickAction$ } from '#/library/startup/quickActions';

const logger = createLogger('QuickActions');

/** Opens the shortcut that was chosen on the application's icon, with the first screen of its area beneath it. */
export function QuickActionHandler() {
  const router = useRouter();
  const isReady = useValue(authenticatedAppReady$);
  const href = useValue(pendingQuickAction$);
  useEffect(() => {
    if (!isReady || !href) return;
    pendingQuickAction$.set(null);
    logger.log('routing pending quick action', href);
    void clearScreens().then(() => router.navigate(href as Href, { withAnchor: true }));
  }, [isReady, href, router]);
  return null;
}
