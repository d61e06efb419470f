/*
 * Runs the wizard that creates a set, in the steps `set`, `scope`, `data` and `review`. One form
 * holds the values of all steps, and the review step sends them for a preview. Submitting needs a
 * preview that matches the present values, because its seed and anchor date are what the set is
 * created with. After a step-up and a successful creation, the form is reset, the wizard closes
 * and the new set's page opens; on a failure the wizard stays open with its values and an error.
 */
import {
  APP_REVIEW_MARKETS,
  APP_REVIEW_STORES,
  appReviewFormDefaults,
  appReviewFormSchema,
  SLOT_COUNT_OPTIONS,
  toCreateAppReviewSetInput,
  toPreviewAppReviewSetInput,
} from '@quorvelane/superadmin-db/appReview';
import { useStore } from '@tanstack/react-form';
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useFormWizard } from '#/components/forms/appForm/useFormWizard';
import { useStepper } from '#/components/forms/appForm/useStepper';
import { WizardLayer } from '#/components/forms/appForm/WizardLayer';
import { StepHint } from '#/components/forms/appForm/wizardParts';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import type { AddingFormProps } from '../frame/AddingScreen';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { superadminPaths } from '../frame/superadminPaths';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { labelOf } from '../labelOf';
import { AppReviewPreviewCard } from './AppReviewPreviewCard';
import { useAppReviewPreview, useCreateAppReviewSet } from './appReviewData';
import { APP_REVIEW_COPY, MARKET_LABELS, STORE_LABELS } from './appReviewTexts';
import { APP_REVIEW_WIZARD_STEPS } from './appReviewWizardSteps';

/**
 * Used for the guard around the request and for the wizard's submit button, so that both ask for
 * the same permission.
 */
const CREATE = { on: 'demo_accounts', action: 'create' } as const;
const copy = APP_REVIEW_COPY.wizard;

/**
 * The options are built once, when the module loads, since their labels do not depend on the
 * reader's settings.
 */
const STORES = APP_REVIEW_STORES.map((value) => ({
  value,
  label: labelOf(STORE_LABELS, value),
  testID: `app-review-store-${value}`,
}));
const MARKETS = APP_REVIEW_MARKETS.map((value) => ({
  value,
  label: labelOf(MARKET_LABELS, value),
  testID: `app-review-market-${value}`,
}));

/**
 * Creates a set of clinics and accounts for a store's reviewers, after a preview. Closing the wizard keeps its values
 * until a set was created.
 */
export function CreateAppReviewSetWizard({ isOpen, onOpen, onClose, trigger }: AddingFormProps) {
  const router = useRouter();
  const { formatNumber } = useNumberFormat();
  const { mutateAsync: create } = useCreateAppReviewSet();
  const { guard } = usePlatformStepUp(CREATE, { reason: copy.stepUpReason });
  const { error, setError, clearError } = useFormError();
  const stepper = useStepper(APP_REVIEW_WIZARD_STEPS);
  // The state keeps the first defaults, so that a new render does not hand the form different ones
  // while it is being filled in.
  const [defaultValues] = useState(appReviewFormDefaults);

  const form = useAppForm({
    defaultValues,
    validators: { onSubmit: appReviewFormSchema },
    onSubmit: async ({ value }) => {
      clearError();
      // `currentPreview` is declared further down, which works because this handler runs only
      // after the render has finished.
      if (!currentPreview) return setError(copy.previewPending);
      // The server may have chosen these two for the preview: with the same ones, the set is what was shown.
      const { seed, anchorDate } = currentPreview;
      try {
        // `seed` and `anchorDate` stand after the spread so that they replace the form's own
        // values. If the seed field was left blank, for example, the seed of the preview is sent,
        // and not a blank that would let the server choose another.
        const made = await guard(() => create({ ...toCreateAppReviewSetInput(value), seed, anchorDate }));
        // The guard reports here that the request was not run, so nothing was created and the
        // values are kept for another try.
        if (!made.ran) return setError(copy.stepUpFailed);
        // The reset waits for a creation that succeeded. Moving it ahead of the request would lose
        // the values whenever the request fails.
        form.reset();
        // The stepper has its own state, which the form's reset does not touch. Without this line
        // the next opening would begin at the review step.
        void stepper.goTo('set');
        onClose();
        router.push(superadminPaths.appReviewSet(made.result.setId));
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر إنشاء المجموعة. حاول مجدداً.'));
      }
    },
  });
  // Subscribing to the values renders the wizard again at each change, so that the preview's input
  // and the steps follow the form.
  const values = useStore(form.store, (state) => state.values);
  const wizard = useFormWizard({ form: form as never, stepper, steps: APP_REVIEW_WIZARD_STEPS, values });
  const step = wizard.currentStep?.id;

  // The last argument holds only while the wizard is open at the review step with at least one
  // market, so typing in the earlier steps does not ask for previews.
  const preview = useAppReviewPreview(
    toPreviewAppReviewSetInput(values),
    isOpen && step === 'review' && values.markets.length > 0,
  );
  // Data counts as current only if it belongs to the present input and no request is under way. If
  // someone goes back, changes two markets to one and returns, the earlier preview may still be
  // displayed, but submitting it ends in the "pending" error until the new one arrives.
  const currentPreview = preview.isPlaceholderData || preview.isFetching ? undefined : preview.data;

  // Clears the error as well, so that an old message does not greet the next opening. The values
  // stay. `canClose` refuses this while a submission is running.
  const close = () => {
    clearError();
    onClose();
  };

  // The scroll view's key is the step, so each step gets a fresh one that starts at the top.
  return (
    <WizardLayer
      form={form}
      wizard={wizard}
      title={copy.title}
      isOpen={isOpen}
      onOpen={onOpen}
      onClose={close}
      canClose={() => !form.state.isSubmitting}
      trigger={trigger}
      testID="create-app-review-set"
      className="h-[88%] md:h-[620px]"
      submitLabel={copy.submit}
      stepUp={CREATE}
      error={error}
    >
      <ResponsiveLayerScrollView key={step} contentContainerClassName="p-4">
        {step === 'set' && (
          <>
            <StepHint>{copy.setHint}</StepHint>
            <form.AppField name="label">
              {(field) => (
                <field.TextField
                  label={copy.label}
                  placeholder={copy.labelPlaceholder}
                  isRequired
                  autoFocus
                  testID="app-review-label"
                />
              )}
            </form.AppField>
            <form.AppField name="store">
              {(field) => <field.RadioGroupField label={copy.store} options={STORES} />}
            </form.AppField>
          </>
        )}
        {step === 'scope' && (
          <>
            <StepHint>{copy.scopeHint}</StepHint>
            <form.AppField name="slotCount">
              {(field) => (
                <field.RadioGroupField
                  label={copy.slots}
                  options={SLOT_COUNT_OPTIONS.map((value) => ({
                    value,
                    label: formatNumber(Number(value)),
                    testID: `app-review-slots-${value}`,
                  }))}
                />
              )}
            </form.AppField>
            <form.AppField name="markets">
              {(field) => <field.CheckboxGroupField label={copy.markets} isRequired options={MARKETS} />}
            </form.AppField>
          </>
        )}
        {step === 'data' && (
          <>
            <StepHint>{copy.dataHint}</StepHint>
            <form.AppField name="seed">
              {(field) => (
                <field.TextField
                  label={copy.seed}
                  helperText={copy.seedHelper}
                  isOptional
                  autoCapitalize="none"
                  autoCorrect={false}
                  testID="app-review-seed"
                />
              )}
            </form.AppField>
            <form.AppField name="anchorDate">
              {(field) => (
                <field.PlainDateField label={copy.anchorDate} helperText={copy.anchorHelper} isOptional isClearable />
              )}
            </form.AppField>
          </>
        )}
        {step === 'review' && (
          <View testID="app-review-review">
            <StepHint>{copy.reviewHint}</StepHint>
            <Preview query={preview} />
            <form.AppField name="reason">
              {(field) => <field.TextAreaField label={copy.reason} isOptional testID="app-review-reason" />}
            </form.AppField>
          </View>
        )}
      </ResponsiveLayerScrollView>
    </WizardLayer>
  );
}

/**
 * Data is tested first, so an earlier preview stays visible while the next one is fetched. The
 * spinner appears only when there is nothing to show and the query has not ended without an
 * answer.
 */
const Preview = ({ query }: { query: ReturnType<typeof useAppReviewPreview> }) => (
  <View className="mb-4">
    {query.data ? (
      <AppReviewPreviewCard preview={query.data} />
    ) : isUnansweredQuery(query) ? (
      <NoAnswerState query={query} title="تعذّر تحضير المعاينة" />
    ) : (
      <View className="flex-row items-center gap-2">
        <Spinner />
        <Text className="text-sm text-typography-500">{APP_REVIEW_COPY.preview.loading}</Text>
      </View>
    )}
  </View>
);
