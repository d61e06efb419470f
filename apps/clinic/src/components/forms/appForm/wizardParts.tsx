/*
 * Draws the frame of a wizard: the footer that moves between steps or saves, a hint above the
 * fields, and two kinds of progress display. Which step is shown is not kept here: flags and
 * positions come in as props, and presses go out through callbacks, which fit what `useFormWizard`
 * returns. The footer gets saving and its state from `useSubmitState`. Both indicators share
 * `StepHeader`, but with a single step the plain one disappears, while the one with chapters hides
 * only its counter.
 */
import type { Permission } from '@quorvelane/domain/permissions';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { keyboard } from '#/device/keyboard';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { CancelButton, FormButtons } from '../FormButtons';
import { FooterError, SubmitButton, useSubmitState } from './FormFooter';
import { useSingleTaps } from './useSingleTaps';
import type { Step } from './useStepper';

type FooterProps = {
  /**
   * A wizard with one step is both first and last: its footer shows cancel and save.
   */
  isFirst: boolean;
  isLast: boolean;
  /**
   * May return a promise. If it yields false, as `next` of the wizard does for invalid fields, the
   * step counts as unchanged and the next tap is accepted at once.
   */
  onNext: () => unknown;
  onBack: () => void;
  /**
   * Without it, the first step has no cancel button.
   */
  onCancel?: () => void;
  submitLabel?: string;
  nextLabel?: string;
  backLabel?: string;
  cancelLabel?: string;
  /** The operator's right that saving takes. */
  stepUp?: Permission;
  error?: string;
  startSlot?: ReactNode;
};

/** The footer of a step: back or cancel at its start, next or save at its end. */
export function WizardFooter({
  isFirst,
  isLast,
  onNext,
  onBack,
  onCancel,
  submitLabel,
  nextLabel = 'التالي',
  backLabel = 'رجوع',
  cancelLabel,
  stepUp,
  error,
  startSlot,
}: FooterProps) {
  // While the form is being saved, next, back and cancel are disabled, so the step can't change
  // under a running save.
  const { isSubmitting, submit } = useSubmitState();
  // All buttons share one time of the last step change. If "next" leads to the last step and a
  // second tap follows 160 ms later, `tap(submit)` ignores it, since 160 is below 500; after 560
  // ms it saves. The footer must stay mounted between steps, because a new one would forget that
  // time.
  const { tap, leave } = useSingleTaps();
  const buttons = useRef<View>(null);
  // The "next" button has disappeared, and with it the focus, unless a field of the step took it. Tab leads on to saving.
  useEffect(() => {
    // A wizard with a single step is left out, since it never had a "next" button to lose.
    if (isLast && !isFirst && !keyboard.isTyping()) buttons.current?.focus();
  }, [isFirst, isLast]);
  // The negative `tabIndex` lets `focus()` above reach this view without making it a stop for the
  // Tab key.
  return (
    <View ref={buttons} tabIndex={-1} className="w-full outline-none">
      <FooterError error={error} />
      <FormButtons
        className="pt-2"
        save={
          isLast ? (
            <SubmitButton label={submitLabel} stepUp={stepUp} onPress={tap(submit)} />
          ) : (
            <Button className="min-w-28" isDisabled={isSubmitting} onPress={leave(onNext)} testID="wizard-next">
              <ButtonText>{nextLabel}</ButtonText>
            </Button>
          )
        }
      >
        {isFirst ? (
          onCancel && <CancelButton label={cancelLabel} isDisabled={isSubmitting} onPress={tap(onCancel)} />
        ) : (
          <Button
            variant="outline"
            action="secondary"
            isDisabled={isSubmitting}
            onPress={leave(onBack)}
            testID="wizard-back"
          >
            <ButtonIcon as={ChevronRight} />
            <ButtonText>{backLabel}</ButtonText>
          </Button>
        )}
        {startSlot}
      </FormButtons>
    </View>
  );
}

/** Explains a step, above its fields. */
export const StepHint = ({ children }: { children: string }) => (
  <Text className="mb-3 text-sm text-typography-500">{children}</Text>
);

/**
 * `step` counts from 1.
 */
type HeaderProps = { title: string; step: number; count: number; testID: string };

function StepHeader({ title, step, count, testID }: HeaderProps) {
  const { numberFormatter } = useLocale();
  // With a single step the counter turns transparent instead of being removed, so the row keeps
  // its layout; `aria-hidden` keeps it from screen readers as well.
  const isCounted = count > 1;
  return (
    <View className="flex-row items-center justify-between">
      <Text testID={`${testID}-title`} className="font-semibold text-sm">
        {title}
      </Text>
      <Text
        testID={`${testID}-count`}
        aria-hidden={!isCounted}
        className={mergeClasses('text-sm text-typography-500', !isCounted && 'opacity-0')}
      >
        {`الخطوة ${numberFormatter.format(step)} من ${numberFormatter.format(count)}`}
      </Text>
    </View>
  );
}

type IndicatorProps = {
  steps: readonly Step[];
  /**
   * Counts from 1, as the wizard's `position` does, while the indexes below count from 0.
   */
  position: number;
  onGoTo?: (id: string) => void;
  testID?: string;
};

/** The progress of a wizard; earlier steps can be pressed. Its line reaches the edges of the layer. */
export function WizardStepIndicator({ steps, position, onGoTo, testID = 'wizard-step-indicator' }: IndicatorProps) {
  // Must stay above the early return: the number of steps can change with the form's values, and
  // React needs the same hooks in each render.
  const { numberFormatter } = useLocale();
  if (steps.length < 2) return null;
  return (
    <View testID={testID} className="-mx-4 gap-1 border-outline-200 border-b px-4 pb-3">
      <StepHeader title={steps[position - 1]?.title ?? ''} step={position} count={steps.length} testID={testID} />
      <View className="flex-row gap-1">
        {/* A sibling of the steps: screen readers ignore buttons within a progress bar. */}
        <View
          role="progressbar"
          aria-label="التقدّم"
          aria-valuemin={0}
          aria-valuemax={steps.length}
          aria-valuenow={position}
          pointerEvents="none"
          className="absolute inset-0"
        />
        {steps.map((step, index) => {
          // At position 3, the steps with index 0 and 1 can be pressed, and the bars 0 to 2 are
          // coloured. Later steps can't be pressed, since the wizard's `goTo` doesn't validate the
          // fields in between as `next` does. Without `onGoTo`, no step is a button.
          const canGoBack = index < position - 1 && onGoTo !== undefined;
          return (
            <Pressable
              key={step.id}
              role={canGoBack ? 'button' : 'img'}
              aria-label={`${numberFormatter.format(index + 1)}. ${step.title}`}
              disabled={!canGoBack}
              testID={`wizard-step-${step.id}`}
              onPress={() => onGoTo?.(step.id)}
              className="h-6 flex-1 justify-center"
            >
              <View
                className={mergeClasses('h-1 rounded-full', index < position ? 'bg-primary-600' : 'bg-outline-300')}
              />
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

type ChapterProps = {
  title: string;
  /**
   * Counts from 0, unlike `stepNumber`, which counts from 1 within the current chapter.
   */
  chapterIndex: number;
  chapterCount: number;
  stepNumber: number;
  stepCount: number;
  testID?: string;
};

/** The progress of a long wizard, whose steps are grouped in chapters. */
export function ChapterStepIndicator({
  title,
  chapterIndex,
  chapterCount,
  stepNumber,
  stepCount,
  testID = 'chapter-step-indicator',
}: ChapterProps) {
  // The part of the current chapter that is reached, with the current step included: step 2 of 4
  // gives 0.5, and the last step gives 1. The lower limit of 1 prevents a division by zero when a
  // chapter has no steps.
  const share = stepNumber / Math.max(stepCount, 1);
  // Earlier chapters are full and later ones empty. In the second of three chapters (index 1) with
  // a share of 0.5, the bars are filled to 100%, 50% and 0%, and the progress bar reports 1.5 of
  // 3.
  const filled = (chapter: number) => (chapter < chapterIndex ? 1 : chapter === chapterIndex ? share : 0);
  return (
    <View testID={testID} className="gap-2">
      <StepHeader title={title} step={stepNumber} count={stepCount} testID={testID} />
      <View
        role="progressbar"
        aria-label="التقدّم"
        aria-valuemin={0}
        aria-valuemax={chapterCount}
        aria-valuenow={chapterIndex + share}
        className="flex-row gap-1"
      >
        {Array.from({ length: chapterCount }, (_, chapter) => ({ chapter })).map(({ chapter }) => (
          <View
            key={chapter}
            className={mergeClasses(
              'h-1 flex-1 overflow-hidden rounded-full',
              chapter > chapterIndex ? 'bg-outline-300' : 'bg-primary-200',
            )}
          >
            <View className="h-full bg-primary-600" style={{ width: `${filled(chapter) * 100}%` }} />
          </View>
        ))}
      </View>
    </View>
  );
}
