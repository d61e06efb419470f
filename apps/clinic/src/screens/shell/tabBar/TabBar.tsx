/*
 * Draws the clinic's tab bar in one of two layouts, both fed with the same list of tabs that the
 * member may open. The given mode picks the layout and passes on unchanged to the buttons, which
 * size and label themselves by it. At the bottom, the buttons report their measured places, and
 * the scroller gets the place of the tab that the address names. At the side, the tabs scroll
 * vertically, while the install and profile buttons stay below them, outside the scroller.
 */
import { usePathname } from 'expo-router';
import { Suspense, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { lazyPart } from '#/components/lazyPart';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useIsLow } from '#/components/viewport';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useIsBanned } from '#/library/user/useIsBanned';
import { mergeClasses } from '#/utils/mergeClasses';
import { FadingHorizontalScroller } from './FadingHorizontalScroller';
import { ProfileButton } from './ProfileButton';
import type { TabBarMode } from './resolveTabBarMode';
import { TabButton } from './TabButton';
import type { Tab } from './tabs';
import { useOpenTabs } from './useOpenTabs';

const InstallAppRailButton = lazyPart(() => import('../install/InstallAppRailButton'));

/** The clinic's main navigation: at the bottom of portrait and narrow windows, at the side of all others. */
export function TabBar(mode: TabBarMode) {
  const { organizationId } = useNullableOrganization();
  // The key includes the clinic, so that a tab forgets the page that was open in another one.
  const tabs = useOpenTabs().map((tab) => ({ key: `${organizationId} ${tab.name}`, tab }));
  // Needed only at the side, but hooks must run before the early return below, since a turned
  // device changes the placement of a mounted bar.
  const isAtRest = useIsAtRest();
  const isLow = useIsLow();
  const isBanned = useIsBanned();
  const ground = 'bg-primary-800 dark:bg-primary-100';
  if (mode.placement === 'bottom') {
    return (
      <View
        role="navigation"
        aria-label="التنقّل الرئيسي"
        className={mergeClasses('flex-row pe-1', isLow ? 'h-14' : 'h-18', ground)}
      >
        <BottomTabs tabs={tabs} mode={mode} />
        <View className="justify-center">
          <ProfileButton {...mode} />
        </View>
      </View>
    );
  }
  return (
    <View
      role="navigation"
      aria-label="التنقّل الرئيسي"
      className={mergeClasses('flex-1 gap-2 p-2 shadow-md', mode.labelPlacement === 'beside' ? 'w-52' : 'w-20', ground)}
    >
      <ScrollView
        showsVerticalScrollIndicator={false}
        // Room for focus rings.
        className="web:-m-1 web:p-1"
        contentContainerClassName={isLow ? 'gap-0.5' : 'gap-1.5'}
      >
        {tabs.map(({ key, tab }) => (
          <TabButton key={key} tab={tab} {...mode} />
        ))}
      </ScrollView>
      {isAtRest && !isBanned && (
        <Suspense>
          <InstallAppRailButton {...mode} />
        </Suspense>
      )}
      <ProfileButton {...mode} />
    </View>
  );
}

function BottomTabs({ tabs, mode }: { tabs: readonly { key: string; tab: Tab }[]; mode: TabBarMode }) {
  // Keyed by tab name and filled as each button is laid out. The updater form merges into the
  // latest state, so that several buttons reporting together don't drop each other's places.
  const [places, setPlaces] = useState<Partial<Record<string, { x: number; width: number }>>>({});
  // The first segment of the address: "/patients/12" splits into "", "patients" and "12". An
  // address outside the tabs, or a tab not yet measured, finds no place, and the scroller gets
  // undefined.
  const active = usePathname().split('/')[1] ?? '';
  return (
    <FadingHorizontalScroller shown={places[active]}>
      {tabs.map(({ key, tab }) => (
        <TabButton
          key={key}
          tab={tab}
          {...mode}
          onLayout={({ nativeEvent: { layout } }) =>
            setPlaces((known) => ({ ...known, [tab.name]: { x: layout.x, width: layout.width } }))
          }
        />
      ))}
    </FadingHorizontalScroller>
  );
}
