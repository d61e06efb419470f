/*
 * Draws the rail's install button from the current offer and renders nothing when the kind is
 * "none". When an offer appears, an effect reports the surface "rail", and a press passes the same
 * name to act, so both can be told apart from other surfaces. The label's placement and touch
 * input decide the size and the amount of text.
 */
import Download from 'lucide-react-native/icons/download';
import { useEffect } from 'react';
import { Pressable } from 'react-native';
import { BetaBadge } from '#/components/BetaBadge';
import { Icon } from '#/components/Icon';
import { MonitorDownIcon } from '#/components/icons';
import { Text } from '#/components/Text';
import { useInstallOffer } from '#/library/installOffer/useInstallOffer';
import { mergeClasses } from '#/utils/mergeClasses';
import type { TabBarMode } from '../tabBar/resolveTabBarMode';
import { INSTALL_APP_LABEL } from './installAppLabel';

/** The button in the side rail that installs the application, where that is possible. */
export default function InstallAppRailButton({ labelPlacement, isTouch }: Omit<TabBarMode, 'placement'>) {
  const { offer, act, trackShown, isBeta, isDesktop } = useInstallOffer();
  const isShown = offer.kind !== 'none';
  // Stays above the early return, because hooks have to run in the same order in every render,
  // even while there is no offer.
  useEffect(() => {
    if (isShown) trackShown('rail');
  }, [isShown, trackShown]);
  if (!isShown) return null;
  // Beside the icon there is room for the full label and the beta badge. Otherwise a short word is
  // shown, while the accessible name remains the full label.
  const isBeside = labelPlacement === 'beside';
  return (
    <Pressable
      role="button"
      aria-label={INSTALL_APP_LABEL}
      testID="install-app-button"
      onPress={() => act('rail')}
      className={mergeClasses(
        'rounded-md active:bg-primary-600 dark:active:bg-primary-300',
        isBeside ? 'flex-row items-center gap-3 px-3' : 'min-h-14 min-w-14 items-center justify-center gap-1 px-1',
        isBeside && (isTouch ? 'h-14' : 'h-12'),
        !isTouch && 'web:hover:bg-primary-600 dark:web:hover:bg-primary-300',
      )}
    >
      <Icon as={isDesktop ? MonitorDownIcon : Download} className="size-6 text-primary-50 dark:text-primary-900" />
      <Text
        numberOfLines={1}
        className={mergeClasses(
          'shrink font-medium text-primary-50 dark:text-primary-900',
          isBeside ? 'text-sm' : 'text-2xs',
        )}
      >
        {isBeside ? INSTALL_APP_LABEL : 'تثبيت'}
      </Text>
      {isBeta && isBeside && <BetaBadge size="sm" />}
    </Pressable>
  );
}
