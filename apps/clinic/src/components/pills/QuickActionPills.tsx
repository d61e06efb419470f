/*
 * Draws rows in which plain pills, group menus, custom filters and dividers can be mixed, for
 * multiple or single selection. Both forms share one row that works with an array of values; the
 * single form wraps its value in an array and turns the result back into one value. The selection
 * belongs to the caller, while the row remembers only where to scroll and whether somebody has
 * chosen something. Plain pills and group menus report through the same `change`; custom pills
 * handle their own filter.
 */
import Check from 'lucide-react-native/icons/check';
import { Fragment, type ReactNode, useRef, useState } from 'react';
import { ActivityIndicator, type LayoutChangeEvent, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '../Button';
import { radioKeys, radioTabIndex } from '../radioKeys';
import type { RowPlace } from '../scrolling/useShownInRow';
import { useIsTouch } from '../viewport';
import { GroupPill } from './GroupPill';
import { quickActionPillTriggerClassName } from './pillLook';
import { keyOf, type PillValue, singleValueOf, summarizeGroup, textOf, toggle } from './pillValues';
import type { QuickActionPill, QuickActionPillGroup } from './QuickActionPills.types';
import { ResponsiveHorizontalScrollView } from './ResponsiveHorizontalScrollView';

export type PillAccessibleColors = Record<'icon' | 'text' | 'border' | 'background', string>;

/**
 * An entry that draws itself and takes no part in `selectedValues`. The row can't tell whether its
 * filter is on, so without `isActive` it doesn't scroll to it.
 */
type CustomPill = {
  kind: 'custom';
  key: string;
  /** Its filter is active. */
  isActive?: boolean;
  render: (props: { size: ButtonSize; openOnHover: boolean }) => ReactNode;
};
/**
 * Plain pills are the entries without a `kind`, which is how the row tells them apart.
 */
type PillEntry = QuickActionPill | QuickActionPillGroup | CustomPill | { kind: 'divider'; key: string };

type DrawnPill = {
  pill: QuickActionPill;
  isSelected: boolean;
  isLoading: boolean;
  index: number;
  customColors?: PillAccessibleColors;
  defaultRender: () => ReactNode;
};

type Props = {
  pills: readonly PillEntry[];
  selectedValues: readonly PillValue[];
  onSelectionChange: (values: PillValue[]) => void;
  selectionMode?: 'multi' | 'single';
  mode?: 'auto' | 'scroll';
  orientation?: 'horizontal' | 'vertical';
  size?: ButtonSize;
  isLoading?: boolean;
  className?: string;
  wrapperClassName?: string;
  /** The class of the background that the faded edges blend into, if that isn't the page's. */
  ground?: string;
  accessibilityLabel?: string;
  role?: 'group' | 'radiogroup' | 'toolbar';
  testID?: string;
  /**
   * Has no effect on touch screens. A group's own setting comes before it.
   */
  openOnHover?: boolean;
  /** Whether menus open beside their pill: they do, unless this is given, even as undefined. */
  isAnchored?: boolean;
  /**
   * Asked only for pills that have a `hexColor`. Without it they look like the others.
   */
  getAccessibleColors?: (hexColor: string) => PillAccessibleColors;
  /** Renders the content of a pill. */
  children?: (pill: DrawnPill) => ReactNode;
};

/** Separates groups of pills. */
const PillDivider = () => <View aria-hidden className="h-5 w-px self-center bg-outline-200" />;

/** A row of small buttons that filter a list. */
function PillRow({
  pills,
  selectedValues,
  onSelectionChange,
  selectionMode = 'multi',
  mode,
  orientation = 'horizontal',
  size: wanted = 'sm',
  isLoading = false,
  className,
  wrapperClassName,
  ground,
  accessibilityLabel = selectionMode === 'single' ? 'اختيار واحد' : 'تصفية',
  role = selectionMode === 'single' ? 'radiogroup' : 'group',
  testID,
  openOnHover = false,
  isAnchored,
  getAccessibleColors,
  children,
}: Props) {
  const canHover = !useIsTouch();
  // Touch screens get `sm` instead of `xs`, since a finger needs a larger target.
  const size = wanted === 'xs' && !canHover ? 'sm' : wanted;
  const isSingle = selectionMode === 'single';
  const plainPills = pills.filter((entry) => entry.kind === undefined);
  // A disabled pill can't take the focus, so the first enabled one is the way in by keyboard while
  // no plain pill is chosen.
  const firstPill = plainPills.find((pill) => !pill.disabled);
  const hasChoice = plainPills.some((pill) => selectedValues.includes(pill.value));

  // Scrolls to the first active filter, which may be out of sight at the row's end, until the user presses a pill.
  const [shown, setShown] = useState<RowPlace>();
  // A ref, because the press must be remembered without a render of its own. It stays set as long
  // as the row is mounted, so the row doesn't scroll by itself again.
  const hasPressed = useRef(false);
  const change = (values: PillValue[]) => {
    hasPressed.current = true;
    // Otherwise the row would scroll back there as soon as the pressed pill changes its width.
    setShown(undefined);
    onSelectionChange(values);
  };
  // Counts all entries, dividers included, to match the index that `map` gives below. If entries 0
  // and 3 are active this is 0, and the row stays at its start; if none is, -1 matches no entry.
  const firstActive = pills.findIndex((entry) =>
    entry.kind === 'group'
      ? summarizeGroup(entry.items, selectedValues).count > 0
      : entry.kind === 'custom'
        ? entry.isActive
        : entry.kind === undefined && selectedValues.includes(entry.value),
  );
  // An entry's place is known only after layout, so each gets a handler, but only that of the
  // first active entry passes its place on.
  const showIfFirstActive =
    (index: number) =>
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      // The row begins with its first pill, which is active where nothing is filtered.
      const isFartherOn = index > 0 && index === firstActive;
      if (isFartherOn && !hasPressed.current) setShown({ x: layout.x, width: layout.width });
    };

  const drawPill = (pill: QuickActionPill, index: number) => {
    const isSelected = selectedValues.includes(pill.value);
    // Undefined if the pill has no colour or the caller gave no function. If set, these colours
    // replace the usual look of a selected pill.
    const customColors = pill.hexColor ? getAccessibleColors?.(pill.hexColor) : undefined;
    // Used if there is no `children` function or if that returns null or undefined. The function
    // also receives it, so that it can add to the usual content.
    const defaultRender = () => (
      <>
        {pill.leading ?? (pill.icon && <ButtonIcon as={pill.icon} color={customColors?.icon} />)}
        <ButtonText className="text-xs" style={customColors && { color: customColors.text }}>
          {pill.label}
        </ButtonText>
        {isSelected &&
          (isLoading ? (
            <ActivityIndicator size="small" colorClassName="accent-primary-700" />
          ) : (
            <ButtonIcon as={Check} />
          ))}
      </>
    );
    // A fragment, not a view: the button stays a direct child of the row, so its `layout.x` has
    // the same origin as that of the wrapped groups and custom pills.
    return (
      <Fragment key={keyOf(pill.value)}>
        <Button
          size={size}
          variant="outline"
          action="primary"
          isDisabled={pill.disabled}
          role={isSingle ? 'radio' : 'checkbox'}
          tabIndex={isSingle ? radioTabIndex(isSelected, pill === firstPill, hasChoice) : undefined}
          aria-checked={isSelected}
          aria-label={textOf(pill)}
          testID={testID && `${testID}-pill-${keyOf(pill.value)}`}
          className={mergeClasses(
            quickActionPillTriggerClassName(isSelected && !customColors, pill.disabled),
            orientation === 'vertical' && 'flex h-auto flex-col justify-start py-2',
          )}
          style={
            customColors && {
              borderColor: customColors.border,
              backgroundColor: isSelected ? customColors.background : undefined,
            }
          }
          onLayout={showIfFirstActive(index)}
          onPress={() => change(toggle(selectedValues, pill.value))}
        >
          {children?.({ pill, isSelected, isLoading, index, customColors, defaultRender }) ?? defaultRender()}
        </Button>
        {pill.isFollowedByDivider && <PillDivider />}
      </Fragment>
    );
  };

  return (
    <ResponsiveHorizontalScrollView
      mode={mode}
      role={role}
      aria-label={accessibilityLabel}
      testID={testID}
      {...(isSingle && radioKeys())}
      wrapperClassName={wrapperClassName}
      ground={ground}
      shown={shown}
      className={mergeClasses('shrink-0 gap-2 py-2', !canHover && 'min-h-[44px]', className)}
    >
      {pills.map((entry, index) => {
        if (entry.kind === 'divider') return <PillDivider key={`divider-${entry.key}`} />;
        if (entry.kind === 'custom') {
          return (
            <View key={`custom-${entry.key}`} onLayout={showIfFirstActive(index)}>
              {entry.render({ size, openOnHover: openOnHover && canHover })}
            </View>
          );
        }
        if (entry.kind === undefined) return drawPill(entry, index);
        // A group without items would open an empty menu. It is skipped here, not filtered out
        // before, so the indexes of later entries still match `firstActive`.
        if (entry.items.length === 0) return null;
        // A group that names `isAnchored` overrides the row even with undefined, which counts as
        // false. Its `openOnHover` works differently: undefined there falls back to the row's
        // value.
        return (
          <View key={`group-${textOf(entry) || index}`} onLayout={showIfFirstActive(index)}>
            <GroupPill
              group={entry}
              size={size}
              selectionMode={selectionMode}
              selectedValues={selectedValues}
              onSelectionChange={change}
              openOnHover={(entry.openOnHover ?? openOnHover) && canHover}
              isAnchored={Boolean('isAnchored' in entry ? entry.isAnchored : isAnchored)}
              testID={testID && `${testID}-group-${index}`}
            />
          </View>
        );
      })}
    </ResponsiveHorizontalScrollView>
  );
}

/** Text and icon for other controls that look like pills. */
export { ButtonIcon as QuickActionPillIcon, ButtonText as QuickActionPillText } from '../Button';

/** Pills of which several can be selected. */
export const QuickActionPills = (props: Omit<Props, 'selectionMode'>) => (
  <PillRow isAnchored {...props} selectionMode="multi" />
);

type SingleProps = Omit<Props, 'selectionMode' | 'selectedValues' | 'onSelectionChange'> & {
  /**
   * Undefined while nothing is chosen, which the row receives as an empty array. Other falsy
   * values still count as a choice.
   */
  selectedValue: PillValue | undefined;
  onSelectionChange: (value: PillValue | undefined) => void;
};

/** Pills of which at most one is selected; pressing that again clears it. */
export const SingleQuickActionPills = ({ selectedValue, onSelectionChange, ...props }: SingleProps) => (
  <PillRow
    isAnchored
    {...props}
    selectionMode="single"
    selectedValues={selectedValue === undefined ? [] : [selectedValue]}
    onSelectionChange={(values) => onSelectionChange(singleValueOf(selectedValue, values))}
  />
);
