import { type Href, useNavigation, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import type { HeaderProps } from './Header';
import type { IconComponent } from './Icon';
import { IconTile } from './IconTile';
import { isOnTop, TwoPanelLayoutHeader } from './panels/TwoPanelLayoutHeader';
import { RefusedOnce, RefusedOnceNotice } from './permissions/refusedOnce';
import { type SettingsAccent, SettingsPageHeader } from './SettingsPageHeader';

const wide = 'w-full max-w-4xl self-center';
const narrow = 'w-full max-w-4xl self-center web:max-w-[70ch]';
const MENU = '/settings';

type Props = Pick<HeaderProps, 'title' | 'titleTextComponent' | 'hasWholeTitle' | 'afterTitle' | 'headerRight'> &
  Pick<ScrollViewProps, 'stickyHeaderIndices'> & {
    /** A coloured band with an icon, or else a picture, and a second line. Pages that are lists have none. */
    banner?: { icon?: IconComponent; picture?: ReactNode; text: string; accent?: SettingsAccent };
    /** The page that it was opened from, if not the menu: the way back there is offered beside the menu, too. */
    parentHref?: Href;
    /** The page is the first of a nested navigation stack, which the way back leaves. */
    beginsStack?: boolean;
    /** For pages that are read more than filled in: their lines stay short. */
    isNarrow?: boolean;
    /** False where the content scrolls by itself. */
    useScrollView?: boolean;
    className?: string;
    children: ReactNode;
  };

/**
 * One page of the settings: a column that stands in line with its title.
 *
 *     <SettingsPage title="المظهر" banner={{ icon: Palette, text: 'تخصيص مظهر التطبيق' }} className="gap-3 px-4 pb-10">
 */
export function SettingsPage({
  banner,
  parentHref,
  beginsStack = false,
  isNarrow = false,
  useScrollView: hasScrollView = true,
  stickyHeaderIndices,
  className,
  children,
  ...heading
}: Props) {
  const router = useRouter();
  const navigation = useNavigation();
  const href = parentHref ?? MENU;
  const goBack = () => {
    const stack = beginsStack ? navigation.getParent() : navigation;
    // The menu lies beneath, unless the page was opened beside it and the window has become narrow since.
    if (isOnTop(stack)) stack?.goBack();
    else router.replace(href);
  };
  const header = { ...heading, alwaysShowBack: parentHref !== undefined, back: { href, onBack: goBack } };
  const column = isNarrow ? narrow : wide;
  const accent = banner?.accent ?? 'primary';
  const page = (
    <View className="narrow-edge flex-1 bg-background-0">
      {banner ? (
        <SettingsPageHeader accent={accent}>
          <View className={mergeClasses(column, 'mx-auto py-2 md:py-3')}>
            <TwoPanelLayoutHeader
              {...header}
              hasWholeTitle
              subtitle={banner.text}
              face={banner.icon ? <IconTile icon={banner.icon} tone={accent} className="size-11" /> : banner.picture}
            />
          </View>
        </SettingsPageHeader>
      ) : (
        <View className={column}>
          <TwoPanelLayoutHeader {...header} />
          <RefusedOnceNotice />
        </View>
      )}
      {hasScrollView ? (
        <ScrollView
          contentContainerClassName={mergeClasses(column, 'grow', className)}
          keyboardShouldPersistTaps="handled"
          stickyHeaderIndices={stickyHeaderIndices}
        >
          {children}
        </ScrollView>
      ) : (
        <View className={mergeClasses(column, 'min-h-0 flex-1', className)}>{children}</View>
      )}
    </View>
  );
  // A page without a banner is a list: its rows don't each repeat the same refusal.
  return banner ? page : <RefusedOnce>{page}</RefusedOnce>;
}
