import { useIsFocused, useRouter } from 'expo-router';
import { useContext } from 'react';
import { useDocumentTitle } from '../device/documentTitle';
import { Header, type HeaderProps } from './Header';
import { HeaderCloseContext } from './HeaderCloseContext';
import { useArrivalOfKeyboard } from './links/keyboardTrail';
import { useIsMiniAppHosted, usePublishMiniAppHeader } from './miniApps/miniAppHeader';

type Props = HeaderProps & {
  /** What the back button does; null where there is nowhere to go back to. */
  onBack?: (() => void) | null;
};

/** The title of a screen that was opened from another, with the way back. The panel of a mini app draws it itself. */
export function ScreenHeader({ onBack, ...props }: Props) {
  const router = useRouter();
  const isHosted = useIsMiniAppHosted();
  const isShown = useIsFocused() && !isHosted;
  const areaClose = useContext(HeaderCloseContext);
  useDocumentTitle(isShown ? props.title : null);
  // In a panel, the main heading is that of the page beside it.
  const titleProps = { 'aria-level': isHosted ? 2 : 1, ...useArrivalOfKeyboard(isShown) };
  const goBack = onBack === undefined ? () => (router.canGoBack() ? router.back() : router.replace('/')) : onBack;
  const header = <Header close={areaClose} {...props} onBack={goBack} titleProps={titleProps} />;
  const { title, subtitle, media, afterTitle, headerRight, elevated } = props;
  usePublishMiniAppHeader(header, [title, subtitle, media, afterTitle, headerRight, elevated]);
  return isHosted ? null : header;
}
