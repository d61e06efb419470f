/*
 * Shows a button with the current range and opens a layer with the range panel in it. The value
 * belongs to the parent, while `useOpenState` supplies whether the layer is open. A range
 * completed in the panel is first reported through `onChange` and then closes the layer; the
 * footer's button does the same with null.
 */
import { type ReactNode, useMemo } from 'react';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Button, ButtonText } from '../Button';
import { ThemedSuspenseAndErrorBoundary } from '../boundaries/ThemedSuspenseAndErrorBoundary';
import { ResponsiveLayer, type ResponsiveLayerProps, type TriggerProps } from '../layers/ResponsiveLayer';
import { type OpenState, useOpenState } from '../layers/useOpenState';
import { lazyContent } from '../lazyPart';
import { ClearFilterButton } from '../pills/ClearFilterButton';
import { Spinner } from '../Spinner';
import {
  type DateRangePreset,
  DEFAULT_DATE_RANGE_PRESETS,
  findMatchingPreset,
  formatPlainDateRange,
  type PlainDateRange,
} from './dateRange';
import { useToday } from './useToday';

/**
 * Loaded by a dynamic import, so the panel may not be ready when the layer first shows it. The
 * boundary around it then shows a spinner inside the layer, and the trigger is not affected.
 */
const DateRangePanel = lazyContent(() => import('./DateRangePanel'));

/**
 * The fields of `OpenState` are gathered by the rest parameter and handed to `useOpenState` as
 * they are.
 */
type Props = OpenState &
  Pick<ResponsiveLayerProps, 'isModal'> & {
    value: PlainDateRange | null;
    onChange: (range: PlainDateRange | null) => void;
    presets?: readonly DateRangePreset[];
    /**
     * Replaces the usual button. If it returns null or undefined, the usual button is shown after
     * all.
     */
    renderTrigger?: (props: {
      formattedValue: string | null;
      isOpen: boolean;
      /**
       * To be spread on the custom trigger, as the usual button does, since they connect it to the
       * layer.
       */
      triggerProps: TriggerProps;
    }) => ReactNode;
    weekStartsOn?: Weekday;
    /**
     * Put on the usual button only; a custom trigger has to set its own.
     */
    testID?: string;
  };

/** Picks a range of days: one of the usual ones, or any whose first and last day are tapped. */
export function PlainDateRangePicker({
  value,
  onChange,
  presets = DEFAULT_DATE_RANGE_PRESETS,
  renderTrigger,
  weekStartsOn,
  testID,
  isModal,
  ...openState
}: Props) {
  const { locale } = useLocale();
  const { isOpen, open, close } = useOpenState(openState);
  const today = useToday();
  // Stays null without a value. The usual button prefers the label of a matching preset, then this
  // text, and falls back to its wording for all times when both are missing.
  const formattedValue = useMemo(() => value && formatPlainDateRange(value, locale), [value, locale]);
  return (
    <ResponsiveLayer
      title="اختيار المدّة"
      size="xs"
      isAnchored
      isModal={isModal}
      placement="bottom right"
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      footer={
        <ClearFilterButton
          isDisabled={value === null}
          onPress={() => {
            // Clearing here closes the layer, whereas deselecting a preset in the panel also
            // reports null but leaves it open.
            onChange(null);
            close();
          }}
        />
      }
      trigger={(triggerProps) =>
        renderTrigger?.({ formattedValue, isOpen, triggerProps }) ?? (
          <Button variant="outline" testID={testID} {...triggerProps}>
            <ButtonText>
              {findMatchingPreset(value, today, presets)?.label(today) ?? formattedValue ?? 'كل الأوقات'}
            </ButtonText>
          </Button>
        )
      }
    >
      <ThemedSuspenseAndErrorBoundary variant="compact" fallbackLoading={<Spinner />}>
        <DateRangePanel {...{ value, onChange, presets, weekStartsOn }} onComplete={close} />
      </ThemedSuspenseAndErrorBoundary>
    </ResponsiveLayer>
  );
}
