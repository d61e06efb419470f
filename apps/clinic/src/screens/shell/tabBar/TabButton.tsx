import { type Href, useNavigationContainerRef, usePathname, useSegments, useUnstableGlobalHref } from 'expo-router';
import { memo, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { aimProps } from '#/components/aimProps';
import { Icon } from '#/components/Icon';
import { HeadlessLink } from '#/components/links/HeadlessLink';
import { useIsLinkActive } from '#/components/links/useIsLinkActive';
import { Text } from '#/components/Text';
import { useIsLow } from '#/components/viewport';
import { aimAtLedger } from '#/screens/transactions/isLedgerAimed';
import { mergeClasses } from '#/utils/mergeClasses';
import { tabFromSegments } from '../dock/useActiveTab';
import type { TabBarMode } from './resolveTabBarMode';
import type { Tab } from './tabs';

type Props = TabBarMode & { tab: Tab; onLayout?: (event: LayoutChangeEvent) => void };

/**
 * The address of the open screen. The router's own address also has ids from the path of the first page, which another
 * screen would take for filters.
 */
const useOwnHref = () => {
  const navigation = useNavigationContainerRef();
  const [path = '', query] = useUnstableGlobalHref().split('?');
  const { params: own = {} } = (navigation.getCurrentRoute() ?? {}) as { params?: object };
  const params = [...new URLSearchParams(query)].filter(([name]) => Object.hasOwn(own, name));
  return (params.length > 0 ? `${path}?${new URLSearchParams(params)}` : path) as Href;
};

/** The address that a tab opens: the page that was last open in it, or its first screen if the tab is shown already. */
const useWayInto = (first: Href, isActive: boolean, isDeeper: boolean) => {
  const place = useOwnHref();
  // A tab's first screen restores its filters itself.
  const current = isDeeper ? place : first;
  const [last, setLast] = useState(first);
  if (isActive && last !== current) setLast(current);
  return isActive ? first : last;
};

export function TabButton({ tab, placement, labelPlacement, isTouch, onLayout }: Props) {
  const first = `/${tab.name}` as const;
  const isActive = useIsLinkActive(first);
  const isDeeper = usePathname() !== first;
  const href = useWayInto(first, isActive, isDeeper);
  const isOutside = tabFromSegments(useSegments()) === null;
  const isBeside = labelPlacement === 'beside';
  const isLow = useIsLow();
  return (
    <HeadlessLink
      href={href}
      // Goes back instead of opening another screen: in the open tab to its first screen, from the settings to the
      // tabs.
      dismissTo={isOutside || (isActive && isDeeper)}
      testID={`tab-${tab.name}`}
      aria-label={tab.label}
      onLayout={onLayout}
      {...aimProps(tab.name === 'transactions' ? aimAtLedger : undefined)}
      className={mergeClasses(
        'rounded-md',
        isBeside ? 'flex-row items-center gap-3 px-3' : 'items-center justify-center gap-1',
        // Narrow enough for six tabs and the profile on a narrow phone.
        placement === 'bottom' && 'min-w-11.5 max-w-20 grow px-0.5',
        (isBeside && !isTouch) || isLow ? 'h-12' : 'h-14',
      )}
      activeClassName="bg-primary-50 dark:bg-primary-800"
      inactiveClassName={mergeClasses(
        'active:bg-primary-600 web:hover:bg-primary-600 dark:active:bg-primary-300 dark:web:hover:bg-primary-300',
        placement === 'bottom' && 'bg-primary-700 dark:bg-primary-200',
      )}
    >
      <Face tab={tab} isActive={isActive} isBeside={isBeside} />
    </HeadlessLink>
  );
}

type FaceProps = { tab: Tab; isActive: boolean; isBeside: boolean };

/** Memoised, since each new address renders every button, whose content seldom changes. */
const Face = memo(({ tab, isActive, isBeside }: FaceProps) => {
  const color = isActive ? 'text-primary-800 dark:text-primary-100' : 'text-primary-50 dark:text-primary-900';
  return (
    <>
      <View className={tab.isIconMirrored ? '-scale-x-100' : undefined}>
        <Icon as={tab.icon} className={mergeClasses('size-6', color)} />
      </View>
      <Text
        numberOfLines={1}
        className={mergeClasses('font-medium', isBeside ? 'flex-1 text-start text-sm' : 'text-2xs', color)}
      >
        {isBeside ? tab.label : (tab.shortLabel ?? tab.label)}
      </Text>
    </>
  );
});
