/*
 * Renders a strip that offers the application in the way that fits the device, as worked out by
 * useInstallOffer. It appears when the page has been left untouched for a second, the kind of
 * offer has an entry in the table of texts, and no dismissal is in force. Once visible, it reports
 * this through trackShown. Its button runs the hook's action, while dismissing tracks an event and
 * updates shared state, which this component also observes.
 */
import { useValue } from '@legendapp/state/react';
import Download from 'lucide-react-native/icons/download';
import Smartphone from 'lucide-react-native/icons/smartphone';
import { useEffect, useState } from 'react';
import { AlertStrip } from '#/components/AlertStrip';
import { Button, ButtonText } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import { SquarePlusIcon } from '#/components/icons';
import { isInstallBannerDismissEnabled$, resolveInstallBannerDismissEnabled } from '#/library/flags/featureFlags';
import { dismissInstallBanner, installBannerDismissal$ } from '#/library/installOffer/installBannerDismissal';
import type { InstallOfferKind } from '#/library/installOffer/resolveInstallOffer';
import { useInstallOffer } from '#/library/installOffer/useInstallOffer';
import { useTracking } from '#/library/tracking/useTracking';

type Look = { icon: IconComponent; message: string; button: string };

/**
 * Partial on purpose: a kind without an entry yields undefined below, and then no banner is
 * rendered.
 */
const looks: Partial<Record<InstallOfferKind, Look>> = {
  'android-open': {
    icon: Smartphone,
    message: 'تطبيق كورفيلان مثبَّت على جهازك. افتحه لتجربة أسرع.',
    button: 'افتح التطبيق',
  },
  'android-download': {
    icon: Download,
    message: 'ثبّت تطبيق كورفيلان على جهازك لتجربة أسرع.',
    button: 'تثبيت التطبيق',
  },
  'ios-testflight': {
    icon: Download,
    message: 'تطبيق كورفيلان متاح الآن بإصدار تجريبي لأجهزة iPhone.',
    button: 'تثبيت التطبيق',
  },
  'ios-instructions': {
    icon: SquarePlusIcon,
    message: 'أضف كورفيلان إلى الشاشة الرئيسية ليعمل كتطبيق مستقل.',
    button: 'كيف؟',
  },
};

const CALM_MS = 1000;
const MOVES = ['pointerdown', 'pointermove', 'wheel', 'scroll', 'keydown'] as const;

/** False until the page was left untouched for a moment: the banner moves it, and a finger would hit something else. */
const useIsCalm = () => {
  const [isCalm, setIsCalm] = useState(false);
  useEffect(() => {
    const watch = new AbortController();
    // Aborting removes the listeners together, so calm is final: later touches neither restart the
    // countdown nor hide a visible banner.
    const end = () => {
      watch.abort();
      setIsCalm(true);
    };
    let timer = setTimeout(end, CALM_MS);
    // Each movement restarts the full countdown: a touch at 900 ms moves the end from 1000 to 1900
    // ms.
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(end, CALM_MS);
    };
    // Capturing also catches scrolling inside nested elements, whose scroll events don't bubble.
    // The optional call skips this where the global object has no addEventListener.
    for (const move of MOVES)
      globalThis.addEventListener?.(move, wait, { capture: true, passive: true, signal: watch.signal });
    // Both are needed on unmount: a leftover listener could start a new timer, and a leftover
    // timer would set state after the component is gone.
    return () => {
      watch.abort();
      clearTimeout(timer);
    };
  }, []);
  return isCalm;
};

/** Offers the application to users of a phone's or tablet's browser. */
export default function InstallAppBanner() {
  const { banner, actBanner, trackShown } = useInstallOffer();
  const { trackEvent } = useTracking();
  const isDismissible = resolveInstallBannerDismissEnabled(useValue(isInstallBannerDismissEnabled$));
  const isDismissed = useValue(installBannerDismissal$.dismissed);
  const isCalm = useIsCalm();
  const { kind } = banner;
  // A stored dismissal counts only while the flag allows dismissing. Switching the flag off brings
  // a dismissed banner back.
  const look = isCalm && !(isDismissible && isDismissed) ? looks[kind] : undefined;
  const isShown = look !== undefined;
  // Depends on the boolean rather than the look, so a change between two shown kinds doesn't by
  // itself report again.
  useEffect(() => {
    if (isShown) trackShown('banner');
  }, [isShown, trackShown]);
  if (!look) return null;
  const dismiss = () => {
    trackEvent('app:install_banner_dismissed', { kind });
    dismissInstallBanner();
  };
  return (
    <AlertStrip
      level="info"
      icon={look.icon}
      message={look.message}
      testID="install-app-banner"
      action={
        <Button
          size="xs"
          variant="outline"
          className="border-primary-600"
          testID={`install-banner-cta-${kind}`}
          onPress={actBanner}
        >
          <ButtonText className="text-primary-700">{look.button}</ButtonText>
        </Button>
      }
      onDismiss={isDismissible ? dismiss : undefined}
      dismissLabel="إخفاء"
      dismissTestID="install-banner-dismiss"
    />
  );
}
