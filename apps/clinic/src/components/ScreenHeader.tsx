import { useIsFocused, useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import type { ComponentType, ReactNode } from 'react';
import { type TextProps, View } from 'react-native';
import { useDocumentTitle } from '../device/documentTitle';
import { mergeClasses } from '../utils/mergeClasses';
import { IconButton } from './IconButton';
import { useIsMiniAppHosted, usePublishMiniAppHeader } from './miniApps/miniAppHeader';
import { Text } from './Text';

type Props = {
  title: string;
  titleTextComponent?: ComponentType<TextProps>;
  /** Stands right after the title. */
  afterTitle?: ReactNode;
  /** What the back button does; null where there is nowhere to go back to. */
  onBack?: (() => void) | null;
};

/** The title of a screen that was opened from another, with the way back. In a panel it stands in the panel's header. */
export function ScreenHeader({ title, titleTextComponent: Title = Text, afterTitle, onBack }: Props) {
  const router = useRouter();
  const isHosted = useIsMiniAppHosted();
  useDocumentTitle(useIsFocused() && !isHosted ? title : null);
  const goBack = onBack === undefined ? () => (router.canGoBack() ? router.back() : router.replace('/')) : onBack;
  const header = (
    <View className={mergeClasses('h-14 flex-row items-center gap-1 pe-4', goBack ? 'ps-1' : 'ps-4')}>
      {goBack && <IconButton icon={ChevronRight} label="رجوع" onPress={goBack} />}
      <Title role="heading" numberOfLines={1} className="shrink font-semibold text-lg">
        {title}
      </Title>
      {afterTitle && <View className="shrink-0 ps-1">{afterTitle}</View>}
    </View>
  );
  usePublishMiniAppHeader(header, [title, afterTitle]);
  return isHosted ? null : header;
}
