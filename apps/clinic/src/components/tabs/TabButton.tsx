/*
 * Gives links and buttons in a tab bar the same role and test ID. The presence of `onTabPress`
 * decides which one is rendered.
 */
import type { Href } from 'expo-router';
import { type ReactNode, type Ref, useMemo } from 'react';
import { Pressable, type PressableProps, type View } from 'react-native';
import { HeadlessLink } from '../links/HeadlessLink';

type Props = Omit<PressableProps, 'children' | 'ref'> & {
  ref?: Ref<View>;
  tabKey: string;
  testIdPrefix?: string;
} & (
    | { href: Href | undefined; onTabPress?: undefined; children: ReactNode }
    | { href?: Href; onTabPress: (tabKey: string) => void; children: () => ReactNode }
  );

/** One tab of a bar: a link, or with `onTabPress` a button. */
export function TabButton({ tabKey, testIdPrefix = '', href, onTabPress, children, ...props }: Props) {
  // A button's content comes as a function, a link's as nodes; from here on both are nodes.
  const content = useMemo(() => (typeof children === 'function' ? children() : children), [children]);
  // `props` come last, so a `role` or `testID` from the caller replaces these.
  const tab = { role: 'tab', testID: `${testIdPrefix}${tabKey}`, ...props } as const;
  return onTabPress ? (
    <Pressable {...tab} onPress={() => onTabPress(tabKey)}>
      {content}
    </Pressable>
  ) : (
    <HeadlessLink {...tab} href={href} replace>
      {content}
    </HeadlessLink>
  );
}
