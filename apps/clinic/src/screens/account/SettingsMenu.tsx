/*
 * Draws the settings menu from the pages that the hook returns, sorted into groups, and marks the
 * page that is open. The same component serves as a page of its own and as the panel beside a
 * page; the number of layout slots decides which, and with it the header, the row size and how
 * links navigate. The scroll offset lives in a ref owned by the parent, so it outlasts this
 * component: scrolling writes it, and mounting reads it back.
 */
import { useValue } from '@legendapp/state/react';
import { usePathname } from 'expo-router';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { aimProps } from '#/components/aimProps';
import { CountPill } from '#/components/CountPill';
import { Header } from '#/components/Header';
import { Icon } from '#/components/Icon';
import { leadKeyboard } from '#/components/links/keyboardTrail';
import { LinkWithNativeFeedbackPressable } from '#/components/links/LinkWithNativeFeedbackPressable';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { ScreenHeader } from '#/components/ScreenHeader';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useServicesReader } from '#/records/services/list/useServicesReader';
import { useTeamReader } from '#/records/team/useTeamReader';
import { mergeClasses } from '#/utils/mergeClasses';
import { SETTINGS_GROUPS, type SettingsPageEntry } from './settingsPages';
import { useSettingsPages } from './useSettingsPages';

const TITLE = 'الإعدادات';
/**
 * The order of the keys in `SETTINGS_GROUPS` is the order of the groups in the menu. The cast is
 * needed because `Object.keys` returns plain strings.
 */
const groups = Object.keys(SETTINGS_GROUPS) as SettingsPageEntry['group'][];

/** The menu of the settings, a page of its own on phones. `scrolled` keeps its scroll position while a page is open. */
export function SettingsMenu({ scrolled }: { scrolled: RefObject<number> }) {
  const isAlone = useTwoPanelLayoutSlots().length === 1;
  const pages = useSettingsPages();
  // Keyed by the `href` of a page, not its `firstHref`. The hooks run on every render, even if a
  // page is missing from the menu, because hooks can't be called conditionally; pages without a
  // reader get undefined.
  const readers: Partial<Record<string, () => void>> = {
    '/settings/services': useServicesReader(),
    '/settings/team': useTeamReader(),
  };
  const list = useRef<ScrollView>(null);
  // Runs as a layout effect, so the list is moved before the browser paints and no jump from the
  // top is seen. The ref object stays the same between renders, so this happens on mounting only.
  useLayoutEffect(() => {
    // Scrolling lays out the whole page at once, also to the top.
    if (scrolled.current > 0) list.current?.scrollTo({ y: scrolled.current, animated: false });
  }, [scrolled]);
  return (
    <View role="navigation" aria-label={TITLE} className="flex-1">
      {isAlone ? <ScreenHeader title={TITLE} /> : <Header title={TITLE} />}
      <ScrollView
        ref={list}
        scrollEventThrottle={100}
        onScroll={({ nativeEvent }) => {
          // Writing to a ref renders nothing, so scrolling doesn't redraw the menu.
          scrolled.current = nativeEvent.contentOffset.y;
        }}
        contentContainerClassName="pb-4"
      >
        {groups.map((group) => {
          const entries = pages.filter((page) => page.group === group);
          const heading = SETTINGS_GROUPS[group];
          // A group whose pages are all left out would otherwise show a heading or a divider with
          // nothing below it.
          if (entries.length === 0) return null;
          return (
            <View key={group} role="group" aria-label={heading ?? undefined}>
              {heading ? (
                <Text className="px-4 pt-3 pb-1 text-typography-500 text-xs">{heading}</Text>
              ) : (
                <View className="mx-4 my-2 h-px bg-outline-200" />
              )}
              {entries.map((page) => (
                <Entry key={page.href} page={page} isAlone={isAlone} read={readers[page.href]} />
              ))}
            </View>
          );
        })}
      </ScrollView>
    </View>
  );
}

/**
 * One row of the menu. It links to `firstHref`, or to `href` if the page has none, but is matched
 * against the address by `href`.
 */
function Entry({
  page: { href, firstHref = href, title, icon, unreadCount$ },
  isAlone,
  read,
}: {
  page: SettingsPageEntry;
  isAlone: boolean;
  /** Preloads the page's data. */
  read: (() => void) | undefined;
}) {
  const isTouch = useIsTouch();
  const pathname = usePathname();
  // Pages without a counter count as 0, and the hook still runs for them.
  const unreadCount = useValue(() => unreadCount$?.get() ?? 0);
  // The slashes added to both sides make whole segments match: `/settings/team/5` opens the entry
  // `/settings/team`, but `/settings/teams` doesn't. When the menu is alone, no page is beside it
  // to be marked.
  const isOpen = !isAlone && `${pathname}/`.startsWith(`${href}/`);
  return (
    <LinkWithNativeFeedbackPressable
      href={firstHref}
      {...aimProps(read)}
      // Beside the menu, pages replace each other, so that going back leaves the settings.
      replace={!isAlone}
      push={isAlone}
      aria-current={isOpen ? 'page' : undefined}
      onPress={leadKeyboard}
      className={mergeClasses(
        'flex-row items-center gap-3 px-4 py-1 active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2',
        isAlone || isTouch ? 'min-h-11' : 'min-h-9',
        isOpen && 'bg-primary-100 web:hover:bg-primary-100',
      )}
    >
      <Icon as={icon} className={mergeClasses('size-5', isOpen ? 'text-primary-800' : 'text-typography-600')} />
      <Text
        className={mergeClasses('flex-1 text-sm', isAlone && 'text-base', isOpen && 'font-medium text-primary-800')}
      >
        {title}
      </Text>
      <CountPill count={unreadCount} label="غير مقروءة" />
      {isAlone && <Icon as={ChevronLeft} className="size-5 text-typography-500" />}
    </LinkWithNativeFeedbackPressable>
  );
}
