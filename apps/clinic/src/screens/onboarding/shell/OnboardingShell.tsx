/*
 * Frames a step with a progress indicator, a menu, a scrolling body and a footer, and runs the
 * step's actions one at a time. Next, back and skip are wrapped by `run`, which shares one lock,
 * whether they come from a button, the Enter key or the back press. The step's key remounts the
 * body, while the lock lives outside it and so outlasts the change of step. `isBusy` comes from
 * the step and blocks the same actions from outside the lock.
 */
import ArrowLeft from 'lucide-react-native/icons/arrow-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { type ReactNode, Suspense, useRef } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useSingleTaps } from '#/components/forms/appForm/useSingleTaps';
import { ChapterStepIndicator } from '#/components/forms/appForm/wizardParts';
import { SubmitOnEnter } from '#/components/forms/SubmitOnEnter';
import { KeyboardAvoidingFooter } from '#/components/KeyboardAvoidingFooter';
import { Spinner } from '#/components/Spinner';
import { KeyboardAwareFormScrollView } from '#/components/scrolling/KeyboardAwareFormScrollView';
import { Text } from '#/components/Text';
import { useBackPress } from '#/components/useBackPress';
import type { ReaderGender } from '#/library/user/gendered';
import { OnboardingCard } from './OnboardingCard';
import { OnboardingMoreMenu } from './OnboardingMoreMenu';
import { StepHeadingFocus } from './StepHeadingFocus';

/**
 * Feeds the step indicator, and identifies the step for remounting the body and for announcing its
 * title.
 */
type OnboardingIndicator = {
  title: string;
  chapterIndex: number;
  chapterCount: number;
  stepNumber: number;
  stepCount: number;
};

/** May return false if the step stays open. */
type StepAction = () => unknown;

type Props = {
  indicator?: OnboardingIndicator | null;
  children: ReactNode;
  /**
   * Without it there is no next button, and Enter does nothing.
   */
  onNext?: StepAction;
  nextLabel?: string;
  nextArrow?: boolean;
  /**
   * Blocks Enter as well as the button. While `isBusy` is set, the button shows its loading state
   * instead of this one.
   */
  isNextDisabled?: boolean;
  /** An action of the step is under way. */
  isBusy?: boolean;
  onBack?: StepAction;
  onSkip?: StepAction;
  /**
   * Stands below the buttons, and also below a `footer` that replaces them.
   */
  footerNote?: string;
  /** In place of the buttons. */
  footer?: ReactNode;
  /**
   * Stands above the buttons or the `footer`; null and an empty string show nothing.
   */
  error?: string | null;
  /** Called once the user is sure. */
  onSignOut: () => unknown;
  /** Offered beside signing out. */
  onDeleteAccount?: () => unknown;
  gender: ReaderGender;
  nextTestID?: string;
  backTestID?: string;
  skipTestID?: string;
};

/** The frame of every first step. It stays mounted between them, to ignore the second tap of a double tap. */
export function OnboardingShell({
  indicator,
  children,
  onNext,
  nextLabel = 'متابعة',
  nextArrow = true,
  isNextDisabled = false,
  isBusy = false,
  onBack,
  onSkip,
  footerNote,
  footer,
  error,
  onSignOut,
  onDeleteAccount,
  gender,
  nextTestID = 'onboarding-next',
  backTestID = 'onboarding-back',
  skipTestID = 'onboarding-skip',
}: Props) {
  const { leave } = useSingleTaps({ areQuickOnesMeant: true });
  // A ref, not state: a second press that comes before the next render must already see it.
  const isRunning = useRef(false);
  // Wraps an action so that it is dropped, with false as its result, while another wrapped one is
  // still running. Otherwise the action's own result is passed on, so a step that stays open can
  // still report false.
  const run = (action: StepAction) => async () => {
    if (isRunning.current) return false;
    isRunning.current = true;
    try {
      return await action();
    } finally {
      // Released also when the action throws; without this, one failure would leave all three
      // actions dead until the shell is mounted anew. The error itself still reaches the caller.
      isRunning.current = false;
    }
  };
  const goOn = onNext && run(onNext);
  const goBack = onBack && run(onBack);
  // The back button is disabled while busy, but a back press isn't, so it has to check `isBusy`
  // itself.
  useBackPress(onBack !== undefined, () => !isBusy && goBack?.());
  // With three buttons in the row, the back button goes without its arrow.
  const hasThree = Boolean(onNext && onBack && onSkip);
  // Decides only on the footer's border and padding, so that an empty footer draws no line.
  const hasFooter = Boolean(footer || footerNote || error || onNext || onBack || onSkip);
  // Chapter 1, step 2 titled "X" gives "1.2.X", and a change in any of the three remounts the
  // body. The web version of `StepHeadingFocus` moves the focus only on mounting, so it depends on
  // this key. Steps without an indicator share "none": going from one to another keeps the scroll
  // position.
  const stepKey = indicator ? `${indicator.chapterIndex}.${indicator.stepNumber}.${indicator.title}` : 'none';

  return (
    <OnboardingCard testID="onboarding-shell">
      <View className="flex-row items-center gap-4 px-4 pt-3 pb-2">
        <View className="flex-1">{indicator && <ChapterStepIndicator {...indicator} />}</View>
        <OnboardingMoreMenu onSignOut={onSignOut} onDeleteAccount={onDeleteAccount} gender={gender} />
      </View>
      {/* The key makes a new one for each step, which begins at its top. */}
      <KeyboardAwareFormScrollView key={stepKey} className="flex-1" contentContainerClassName="grow px-4 pt-4 pb-6">
        <Suspense fallback={<Spinner />}>
          <SubmitOnEnter onSubmit={() => !isBusy && !isNextDisabled && goOn?.()}>{children}</SubmitOnEnter>
          <StepHeadingFocus title={indicator?.title} />
        </Suspense>
      </KeyboardAwareFormScrollView>
      <KeyboardAvoidingFooter className={hasFooter ? 'border-outline-200 border-t px-4 py-3' : undefined}>
        {error ? (
          <Text role="alert" testID="onboarding-error" className="mb-2 text-error-600 text-sm">
            {error}
          </Text>
        ) : null}
        {footer ?? (
          // Reversed, since Tab leads from the last field to going on first.
          <View className="flex-row-reverse gap-2">
            {goOn && (
              <Button
                className="flex-[2] px-2"
                isDisabled={isNextDisabled && !isBusy}
                isLoading={isBusy}
                testID={nextTestID}
                onPress={leave(goOn)}
              >
                <ButtonText numberOfLines={1}>{nextLabel}</ButtonText>
                {nextArrow && !isBusy && <ButtonIcon as={ArrowLeft} />}
              </Button>
            )}
            {onSkip && (
              <Button
                variant="outline"
                action="secondary"
                className="flex-1"
                isDisabled={isBusy}
                testID={skipTestID}
                onPress={leave(run(onSkip))}
              >
                <ButtonText>تخطّي</ButtonText>
              </Button>
            )}
            {goBack && (
              <Button
                variant="outline"
                action="secondary"
                className="flex-1"
                isDisabled={isBusy}
                testID={backTestID}
                onPress={leave(goBack)}
              >
                {!hasThree && <ButtonIcon as={ChevronRight} />}
                <ButtonText>رجوع</ButtonText>
              </Button>
            )}
          </View>
        )}
        {footerNote ? <Text className="mt-2 text-center text-typography-500 text-xs">{footerNote}</Text> : null}
      </KeyboardAvoidingFooter>
    </OnboardingCard>
  );
}
