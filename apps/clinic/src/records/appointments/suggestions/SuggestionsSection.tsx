/*
 * Renders the collapsible block of suggested times in the appointment's form. The observable
 * `areSuggestionsShown$` holds whether it is open, and pressing the header row writes the opposite
 * of what is rendered. While open, it mounts the pills for the first day and the chips with the
 * times. On wider screens a list of what the suggestions consider follows, read from the same
 * `schedulingConfig$` that the form's settings live in.
 */
import { useValue } from '@legendapp/state/react';
import Check from 'lucide-react-native/icons/check';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { ResponsiveTooltip, ResponsiveTooltipText } from '#/components/layers/ResponsiveTooltip';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';
import { SchedulingConfigMenu } from './SchedulingConfigMenu';
import { StartSuggestionChips } from './StartSuggestionChips';
import { SuggestionAnchorPills } from './SuggestionAnchorPills';
import { areSuggestionsShown$ } from './suggestionState';
import { CONSIDERED_TITLE, useConsiderations } from './useConsiderations';

/**
 * Names the toggle for screen readers and is also the visible heading. The visible text is
 * `aria-hidden`, as it would otherwise be read a second time.
 */
const TITLE = 'الاقتراحات';
const HELP_TITLE = 'كيف تُحسب الاقتراحات';

/** The suggested times in the appointment's form, and what they take into account. */
export function SuggestionsSection() {
  // The state lives outside the component, so it survives an unmount until `emptySuggestions` sets
  // it back to true.
  const isExpanded = useValue(areSuggestionsShown$);
  // On mobile the list of considerations is left out, while the settings menu in the header stays.
  const isMobile = useIsMobile();
  return (
    <View testID="suggestions-section" className="gap-2">
      <SectionHeader isExpanded={isExpanded} onToggle={() => areSuggestionsShown$.set(!isExpanded)} />
      {isExpanded && (
        <>
          <SuggestionAnchorPills />
          <StartSuggestionChips />
          {!isMobile && <Considered />}
        </>
      )}
    </View>
  );
}

/**
 * The pressable is laid under the whole row with `absolute inset-0`, and its later siblings are
 * drawn over it. The text, the spacer and the chevron take no pointer events, so a press on them
 * reaches the toggle. The help and the menu keep their own presses. While collapsed, the menu is
 * both disabled and hidden.
 */
const SectionHeader = ({ isExpanded, onToggle }: { isExpanded: boolean; onToggle: () => void }) => (
  <View className="min-h-11 flex-row items-center gap-1.5">
    {/* The whole row opens and closes; what can be pressed in it lies above that, not within. */}
    <Pressable
      role="button"
      aria-label={TITLE}
      aria-expanded={isExpanded}
      testID="suggestions-toggle"
      onPress={onToggle}
      className="absolute inset-0 rounded-md active:bg-background-200 web:hover:bg-background-100"
    />
    <Text aria-hidden className="pointer-events-none font-semibold text-sm text-typography-700">
      {TITLE}
    </Text>
    <Help />
    <View className="pointer-events-none flex-1" />
    <SchedulingConfigMenu isDisabled={!isExpanded} className={isExpanded ? undefined : 'hidden'} />
    <View className="pointer-events-none">
      <Icon as={isExpanded ? ChevronUp : ChevronDown} className="size-5 text-typography-500" />
    </View>
  </View>
);

/**
 * The trigger draws its own small icon only in mode `tooltip`; in another mode it yields `false`,
 * which renders nothing. Spreading `props` last lets the tooltip's handlers reach the focusable
 * view.
 */
function Help() {
  // The doctor's working hours are mentioned only where member schedules are enabled, under the
  // same condition that `useConsiderations` applies to its entry for them.
  const hours = useIsMemberSchedulesEnabled() ? 'ساعات عمل العيادة ودوام الطبيب' : 'ساعات عمل العيادة';
  return (
    <ResponsiveTooltip
      title={HELP_TITLE}
      placement="top"
      iconComponent={CircleQuestionMark}
      isIconRound
      iconClassName="text-typography-500"
      trigger={(props, { mode }) =>
        mode === 'tooltip' && (
          <View role="img" tabIndex={0} aria-label={HELP_TITLE} {...props}>
            <Icon as={CircleQuestionMark} className="size-4 text-typography-500" />
          </View>
        )
      }
    >
      <ResponsiveTooltipText>
        {`نقترح أقرب الأوقات المتاحة بناءً على ${hours}، ومواعيد المريض الأخرى، وانشغال الكرسي، وأوقات إجازة الطبيب وتقاويمه الخارجية، مع مراعاة مدة الموعد وتجنّب التعارضات. تُحدّث الاقتراحات كلّما عبّأت حقلًا أعلاه، لتعكس أفضل الأوقات الملائمة لأوقات العيادة وأوقات الطبيب والمريض والكرسي المُحدّد.`}
      </ResponsiveTooltipText>
    </ResponsiveTooltip>
  );
}

/** Lists what the suggestions take into account. The menu in the header changes it. */
function Considered() {
  const considerations = useValue(schedulingConfig$.considerations);
  // An entry needs both: the clinic offers it, and its flag is on. Filtering keeps the order of
  // `useConsiderations`.
  const considered = useConsiderations().filter(({ key }) => considerations[key]);
  // With every flag off, the title and the line above it would stand over an empty list.
  if (considered.length === 0) return null;
  return (
    <View className="mt-2 gap-1.5 border-outline-200 border-t pt-4">
      <Text className="text-typography-500 text-xs">{CONSIDERED_TITLE}</Text>
      {considered.map(({ key, label }) => (
        <View key={key} className="flex-row items-center gap-2">
          <Icon as={Check} className="size-3.5 text-typography-500" />
          <Text className="shrink text-sm text-typography-700">{label}</Text>
        </View>
      ))}
    </View>
  );
}
