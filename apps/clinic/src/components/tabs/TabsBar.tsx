/*
 * Draws the tabs in a row that scrolls sideways and moves one line beneath them. Each button
 * reports its place after layout; the places, put in the order of the tabs, and the moving
 * `position` determine where the line is drawn. The place of the active tab also goes to
 * `useShownInRow`, which supplies the row's scroll props and what the fading edges need. Labels
 * follow `activeKey` while the line follows `position`, so the parent has to keep the two in step.
 */
import type { Href } from 'expo-router';
import { type ComponentType, useCallback, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { aimProps } from '../aimProps';
import { Moving } from '../moving/Moving';
import type { MovingNumber } from '../moving/movingNumber';
import { radioKeys } from '../radioKeys';
import { FadingEdges } from '../scrolling/FadingEdges';
import { useShownInRow } from '../scrolling/useShownInRow';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { lineUnder, type TabPlace } from './collapse';
import { TabButton } from './TabButton';

type Props = {
  tabs: readonly {
    key: string;
    label: string;
    Count?: ComponentType;
    /**
     * Ignored if `onTabPress` is given, since the tab is then a button.
     */
    href?: Href;
    /** Called when the press begins, to prefetch the tab's data. */
    onPressIn?: () => void;
  }[];
  activeKey: string;
  /** The index of the current tab, with a fraction during a swipe. */
  position: MovingNumber;
  /** Without it the tabs are links. */
  onTabPress?: (key: string) => void;
  testIdPrefix?: string;
  className?: string;
};

/** A row of tabs with a line under the current one. */
export function TabsBar({ tabs, activeKey, position, onTabPress, testIdPrefix, className }: Props) {
  const isTouch = useIsTouch();
  // Places by key, not by index, so they stay with their tabs when the order changes. A tab has
  // none until it is measured.
  const [places, setPlaces] = useState<Readonly<Record<string, TabPlace>>>({});
  // The mounted buttons, for measuring them all again; each one's `ref` adds and removes it.
  const buttons = useRef(new Map<string, View>());
  const place = (key: string, { x, width }: TabPlace) =>
    setPlaces((known) => {
      // A tab can be reported by its own layout and by `placeAll`. Returning the same object for
      // an unchanged place spares a render: with x 24 and width 60 known, a second report of 24
      // and 60 changes nothing.
      const last = known[key];
      return last?.x === x && last.width === width ? known : { ...known, [key]: { x, width } };
    });
  // Measures all tabs: browsers report no layout for those that move because another one grew, as by its count.
  const placeAll = () => {
    for (const [key, button] of buttons.current) button.measure((x, _y, width) => place(key, { x, width }));
  };
  const { scrollProps, hidden } = useShownInRow(places[activeKey]);
  // Matches the indices that `position` counts in; a tab not yet measured leaves `undefined` at
  // its index. Places of removed tabs may remain in the state but are not picked here.
  const inOrder = tabs.map(({ key }) => places[key]);
  // The worklet captures `inOrder`, so it has to be made anew for new places, or the line would
  // keep to the old ones. `at` may lie between tabs: 1.5 is halfway from the second to the third.
  const motion = useCallback(
    (at: number) => {
      'worklet';
      return lineUnder(at, inOrder);
    },
    [inOrder],
  );
  return (
    <View className="w-full border-outline-200 border-b">
      <ScrollView
        {...scrollProps}
        horizontal
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={!isTouch}
        className="w-full grow-0"
      >
        <View
          role="tablist"
          onLayout={placeAll}
          className={mergeClasses('flex-row gap-6 px-edge', className)}
          {...radioKeys({ role: 'tab' })}
        >
          {tabs.map(({ key, label, Count, href, onPressIn }) => {
            const isActive = key === activeKey;
            // Shared by both kinds of tab: `TabButton` takes it as it is for a link and wrapped in
            // a function for a button.
            const content = (
              <Text
                className={mergeClasses(
                  'text-sm',
                  isActive ? 'font-semibold text-primary-700' : 'font-medium text-typography-600',
                )}
              >
                {label}
                {Count && <Count />}
              </Text>
            );
            return (
              <TabButton
                key={key}
                tabKey={key}
                testIdPrefix={testIdPrefix}
                aria-selected={isActive}
                tabIndex={isActive ? 0 : -1}
                // The margin leaves room for the focus ring, which the row would clip.
                className="web:my-1.5 h-11 shrink-0 justify-center web:h-8"
                ref={(button: View | null) => {
                  if (button) buttons.current.set(key, button);
                  else buttons.current.delete(key);
                }}
                onLayout={({ nativeEvent: { layout } }) => place(key, layout)}
                {...aimProps(onPressIn)}
                {...(onTabPress ? { onTabPress, children: () => content } : { href, children: content })}
              />
            );
          })}
          <View aria-hidden pointerEvents="none" className="absolute inset-x-0 bottom-0 h-0.5 [direction:ltr]">
            <Moving by={position} motion={motion} className="h-0.5 w-[100px] bg-primary-600" />
          </View>
        </View>
      </ScrollView>
      <FadingEdges hidden={hidden} />
    </View>
  );
}
