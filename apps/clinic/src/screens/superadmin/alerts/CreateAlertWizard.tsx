/*
 * Composes a system alert in steps and publishes it after an identity check. One form holds the
 * values of all steps, and the stepper decides which fields are mounted, so moving between steps
 * loses nothing. Submitting validates the whole form: an invalid field leads back to its step,
 * while a valid form is parsed and sent. Closing, whether by the user or after publishing, clears
 * the values, the step and the error together.
 */
import { useStore } from '@tanstack/react-form';
import { useMemo, useState } from 'react';
import { GatedField } from '#/components/forms/appForm/GatedField';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useFormWizard } from '#/components/forms/appForm/useFormWizard';
import { useStepper } from '#/components/forms/appForm/useStepper';
import { WizardLayer } from '#/components/forms/appForm/WizardLayer';
import { StepHint } from '#/components/forms/appForm/wizardParts';
import { errorMessage } from '#/components/forms/errorMessage';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { useShortDate } from '#/library/locale/useShortDate';
import { momentOf } from '#/utils/plainDates';
import type { AddingFormProps } from '../frame/AddingScreen';
import { SummaryRows } from '../frame/SummaryRows';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { labelOf } from '../labelOf';
import {
  ALERT_AUDIENCE_LABELS,
  ALERT_AUDIENCES,
  ALERT_DISMISSIBILITIES,
  ALERT_DISMISSIBILITY_LABELS,
  ALERT_LEVEL_LABELS,
  ALERT_LEVELS,
  ALERT_WIZARD_STEPS,
  type AlertFormValues,
  alertFormDefaults,
  alertFormSchema,
  alertToPublishSchema,
} from './alertForm';
import { buildAlertSummary } from './buildAlertSummary';
import { useCreateSystemAlert } from './systemAlertChanges';

/**
 * Used both for `guard` and for the wizard's `stepUp`, so the two always name the same permission.
 */
const CREATE = { on: 'system_alerts', action: 'create' } as const;

const HINT = 'سطر أو سطران يُقرآن في لحظة: يظهران أعلى كل شاشة.';
/**
 * For the messages under the two checkboxes: it removes their minimum height and pulls them closer
 * to the box.
 */
const UNDER_BOX = '-mt-2 mb-2 min-h-0';

/**
 * Turns a list of values into radio options in the same order. The test ID joins name and value:
 * 'warn' under the name 'level' would give `alert-level-warn`.
 */
const optionsOf = (name: string, values: readonly string[], labels: Readonly<Record<string, string>>) =>
  values.map((value) => ({ value, label: labelOf(labels, value), testID: `alert-${name}-${value}` }));

const LEVELS = optionsOf('level', ALERT_LEVELS, ALERT_LEVEL_LABELS);
const AUDIENCES = optionsOf('audience', ALERT_AUDIENCES, ALERT_AUDIENCE_LABELS);
const DISMISSIBILITIES = optionsOf('dismissibility', ALERT_DISMISSIBILITIES, ALERT_DISMISSIBILITY_LABELS);

/** Asks for an alert's text, audience and expiry, and publishes it. */
export function CreateAlertWizard({ isOpen, onOpen, onClose, trigger }: AddingFormProps) {
  const createAlert = useCreateSystemAlert();
  const { guard } = usePlatformStepUp(CREATE, { reason: 'لنشر تنبيه للمستخدمين' });
  // Holds failures of publishing only; errors of single fields live in the form.
  const [error, setError] = useState<string>();
  const stepper = useStepper(ALERT_WIZARD_STEPS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page may have stood open since yesterday
  const defaultValues = useMemo(() => alertFormDefaults(), [isOpen]);

  // The default values are computed anew whenever the layer opens or closes, because a page left
  // open overnight would otherwise offer defaults based on the day before.
  const form = useAppForm({
    defaultValues,
    validators: { onSubmit: alertToPublishSchema },
    // Runs only if `alertToPublishSchema` accepted the values. They then pass through
    // `alertFormSchema`, whose parsed output is what gets sent. `close` is declared further down,
    // which works because this handler is not called until the render has finished.
    onSubmit: async ({ value }) => {
      setError(undefined);
      try {
        // Parsing happens inside the callback, so it takes place when `guard` runs the request,
        // not before the identity check.
        const { ran } = await guard(() => createAlert(alertFormSchema.parse(value)));
        // Only a completed request closes the wizard and thereby discards the text. After an
        // incomplete check everything typed remains.
        if (ran) close();
        else setError('لم يكتمل تأكيد الهوية، ولم يُنشر التنبيه.');
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر حفظ التنبيه. حاول مجددًا.'));
      }
    },
    // Leads back to the step with the error: the expiry may have passed since its step was left.
    onSubmitInvalid: ({ formApi }) => {
      // Steps are searched in their defined order, so with errors in several of them the earliest
      // wins. A field without metadata counts as having no errors: its missing length becomes 0.
      const wrong = ALERT_WIZARD_STEPS.find(({ fields }) =>
        fields.some((name) => (formApi.getFieldMeta(name)?.errors.length ?? 0) > 0),
      );
      // If no step owns the failing field, the wizard stays where it is.
      if (wrong) void stepper.goTo(wrong.id);
    },
  });
  // Subscribes to the form's values, so that ticking a box enables its gated field at once and the
  // review shows what was entered last.
  const values = useStore(form.store, (state) => state.values);
  const wizard = useFormWizard({ form: form as never, stepper, steps: ALERT_WIZARD_STEPS, values });

  // Unlike the layer for promoting an operator, this one keeps no draft. The stepper is sent back
  // too, since it would otherwise reopen on the step where it was left, with empty fields.
  const close = () => {
    form.reset();
    void stepper.goTo('message');
    setError(undefined);
    onClose();
  };

  // The scroll view is keyed by the step, so each step gets a new one that starts at the top
  // instead of inheriting the last scroll position. The English text and the expiry are disabled
  // rather than hidden while their boxes are unticked.
  return (
    <WizardLayer
      form={form}
      wizard={wizard}
      title="تنبيه جديد"
      isOpen={isOpen}
      onOpen={onOpen}
      onClose={close}
      trigger={trigger}
      testID="create-alert-wizard"
      className="h-[65%] md:h-[560px]"
      submitLabel="نشر التنبيه"
      backLabel="السابق"
      stepUp={CREATE}
      error={error}
    >
      <ResponsiveLayerScrollView key={wizard.currentStep?.id} contentContainerClassName="p-4">
        {wizard.currentStep?.id === 'message' && (
          <>
            <StepHint>{HINT}</StepHint>
            <form.AppField name="messageAr">
              {(field) => (
                <field.TextAreaField
                  label="النصّ بالعربية"
                  autoFocus
                  messageClassName="mb-1 min-h-0"
                  testID="alert-message-ar"
                />
              )}
            </form.AppField>
            <form.AppField name="hasEnglish">
              {(field) => (
                <field.CheckboxField
                  label="نصّ بالإنجليزية أيضًا"
                  helperText="بدونه يُعرض النصّ العربي للجميع."
                  messageClassName={UNDER_BOX}
                  testID="alert-has-english"
                />
              )}
            </form.AppField>
            <GatedField isDisabled={!values.hasEnglish}>
              <form.AppField name="messageEn">
                {(field) => (
                  <field.TextAreaField
                    label="النصّ بالإنجليزية"
                    isDisabled={!values.hasEnglish}
                    testID="alert-message-en"
                  />
                )}
              </form.AppField>
            </GatedField>
          </>
        )}
        {wizard.currentStep?.id === 'audience' && (
          <>
            <form.AppField name="level">
              {(field) => <field.RadioGroupField label="المستوى" options={LEVELS} />}
            </form.AppField>
            <form.AppField name="audience">
              {(field) => <field.RadioGroupField label="الفئة المستهدفة" options={AUDIENCES} />}
            </form.AppField>
            <form.AppField name="dismissibility">
              {(field) => <field.RadioGroupField label="قابلية الإغلاق" options={DISMISSIBILITIES} />}
            </form.AppField>
          </>
        )}
        {wizard.currentStep?.id === 'lifetime' && (
          <>
            <form.AppField name="hasExpiry">
              {(field) => (
                <field.CheckboxField
                  label="ينتهي تلقائيًّا"
                  helperText="بدونه يبقى التنبيه معروضًا على كل العيادات حتى تحذفه يدويًّا."
                  messageClassName={UNDER_BOX}
                  testID="alert-has-expiry"
                />
              )}
            </form.AppField>
            <GatedField isDisabled={!values.hasExpiry}>
              <form.AppField name="expiresAt">
                {(field) => (
                  <field.PlainDateTimeField
                    label="وقت الانتهاء"
                    tense="future"
                    isClearable
                    isDisabled={!values.hasExpiry}
                    testID="alert-expires-at"
                  />
                )}
              </form.AppField>
            </GatedField>
          </>
        )}
        {wizard.currentStep?.id === 'review' && <Review values={values} />}
      </ResponsiveLayerScrollView>
    </WizardLayer>
  );
}

/**
 * The last step: read-only rows built from the same values that will be submitted. It is a
 * component of its own, so the date hook is used only while this step is shown.
 */
function Review({ values }: { values: AlertFormValues }) {
  const shortDate = useShortDate();
  // The summary builder receives its labels and date format as functions, so the rows use the same
  // label tables as the radio options of the earlier steps.
  const rows = buildAlertSummary(values, {
    levelLabel: (level) => labelOf(ALERT_LEVEL_LABELS, level),
    audienceLabel: (audience) => labelOf(ALERT_AUDIENCE_LABELS, audience),
    dismissibilityLabel: (dismissibility) => labelOf(ALERT_DISMISSIBILITY_LABELS, dismissibility),
    // The form holds a plain date and time, which `momentOf` converts before it is formatted.
    // `withTime` matters because the expiry is chosen to the time, not just the day.
    formatDateTime: (dateTime) => shortDate(momentOf(dateTime), { withTime: true }),
  });
  return <SummaryRows rows={rows} name="alert" />;
}
