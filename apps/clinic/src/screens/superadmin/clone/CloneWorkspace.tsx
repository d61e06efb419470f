/*
 * Lets the user choose clinics and give a reason, starts a copy of them after a second factor, and
 * follows that copy on the same page. The id of the started job is the link between the two
 * halves: `onSubmit` stores it, `useCloneStatus` reads its status, and that status decides whether
 * the form is shown. While a copy is under way only the panel is visible; once it is final, the
 * form returns below the panel. `Review` sums up the chosen clinics next to the submit button.
 */
import { CLONE_LIFETIME_DAYS } from '@quorvelane/superadmin-db/clones';
import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import { useStore } from '@tanstack/react-form';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { firstErrorMessage } from '#/components/forms/appForm/FieldShell';
import { FooterError, SubmitButton } from '#/components/forms/appForm/FormFooter';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useAskBeforeLeaving } from '#/components/forms/useAskBeforeLeaving';
import { useFormError } from '#/components/forms/useFormError';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { formatBytes } from '#/library/files/formatBytes';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { explainPermission } from '../frame/explainPermission';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { CloneJobPanel } from './CloneJobPanel';
import { useCloneStatus, useStartClone } from './cloneData';
import { CLONE_FORM_DEFAULTS, type CloneFormValues, cloneFormSchema, reviewTotals } from './cloneForm';
import { CLONE_COPY } from './cloneTexts';
import { Section, SummaryRow } from './Section';
import { SourceClinics } from './SourceClinics';

const logger = createLogger('SuperadminClone');
/**
 * One permission for the step-up, the submit button's mark and the explanation shown to those who
 * may not create, so that all three speak of the same right.
 */
const CREATE = { on: 'demo_accounts', action: 'create' } as const;
const { organizations, reason, review, submit } = CLONE_COPY;

/** Starts a copy and shows its progress. Meanwhile no other can be started here. Leaving the page forgets the copy. */
export function CloneWorkspace({ canCreate }: { canCreate: boolean }) {
  // Holds only the latest job. Starting another copy replaces the id, and the panel moves on to
  // the new job.
  const [jobId, setJobId] = useState<string | null>(null);
  const status = useCloneStatus(jobId).data?.status;
  // An unknown status counts as not ready. Without a job the form shows; right after a start the
  // id is set but the status is still undefined, so the form stays hidden instead of flashing up
  // before the first answer. It comes back with a final status.
  const isReady = jobId === null || (status !== undefined && isFinalStatus(status));
  const { mutateAsync: start } = useStartClone();
  const { guard } = usePlatformStepUp(CREATE, { reason: 'لاستنساخ عيادات' });
  const { error, setError, clearError } = useFormError();
  const form = useAppForm({
    defaultValues: CLONE_FORM_DEFAULTS,
    validators: { onSubmit: cloneFormSchema },
    onSubmit: async ({ value }) => {
      // Removes the message of the previous attempt, which would otherwise stay on show during
      // this one.
      clearError();
      try {
        // `guard` starts the request only after the identity is confirmed. Only the ids of the
        // chosen organizations are sent, although the form holds whole entries for the review, and
        // the reason goes without surrounding spaces.
        const started = await guard(() =>
          start({ organizationIds: value.organizations.map(({ id }) => id), reason: value.reason.trim() }),
        );
        // `ran` tells a step-up that wasn't completed from a request that was made. Only in the
        // second case is there a result with a job id; in the first the form stays as it is, with
        // a message.
        if (started.ran) setJobId(started.result.jobId);
        else setError('لم يكتمل تأكيد الهوية، ولم تبدأ عملية الاستنساخ.');
      } catch (failure) {
        // Reached if the request fails. No job id is set then, so the form remains visible with
        // its values and the error.
        logger.error('Failed to start clone', failure);
        setError(errorMessage(failure, CLONE_COPY.errors.generic));
      }
    },
  });
  // `isDefaultValue` compares with the defaults, so values that are changed and then put back no
  // longer count as dirty.
  const { chosen, isStarting, isDirty } = useStore(form.store, ({ values, isSubmitting, isDefaultValue }) => ({
    chosen: values.organizations,
    isStarting: isSubmitting,
    isDirty: !isDefaultValue,
  }));
  // Once a copy is under way there is nothing left to lose in the form, so its values alone don't
  // hold the user back. After a failed copy `isReady` is true again and the kept values are asked
  // about once more.
  useAskBeforeLeaving({ isDirty: isDirty && isReady, isSubmitting: isStarting });
  // Only a success resets the form: a failed copy can be tried again with the same values.
  useEffect(() => {
    // The form object belongs to this component and not to the hidden fields, so its values
    // outlive the time in which only the panel is shown. That is why a success has to clear them
    // explicitly.
    if (status === 'succeeded') form.reset();
  }, [status, form]);

  // The panel depends only on `jobId`, so a finished job stays visible above the returned form.
  // Without `canCreate` the fields are still shown, but an explanation takes the place of the
  // submit button.
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="gap-6 p-4 pt-0 pb-10">
      {jobId && <CloneJobPanel jobId={jobId} canCleanUp={canCreate} />}
      {isReady && (
        <form.AppForm>
          <View className="gap-6 md:flex-row md:items-start">
            <View className="md:min-w-0 md:flex-1">
              <Section step={organizations.step} heading={organizations.heading} helper={organizations.helper}>
                <form.AppField name="organizations">
                  {(field) => (
                    <SourceClinics
                      chosen={field.state.value}
                      onChange={field.handleChange}
                      error={firstErrorMessage(field.state.meta.errors)}
                    />
                  )}
                </form.AppField>
              </Section>
            </View>
            <View className="gap-6 md:min-w-0 md:flex-1">
              <Section step={reason.step} heading={reason.label}>
                <form.AppField name="reason">
                  {(field) => (
                    <field.TextAreaField
                      aria-label={reason.label}
                      placeholder={reason.placeholder}
                      helperText={reason.helper}
                      testID="clone-reason"
                    />
                  )}
                </form.AppField>
              </Section>
              <Section step={review.step} heading={review.heading}>
                <Review chosen={chosen} />
                {canCreate ? (
                  <View>
                    <FooterError error={error ?? undefined} />
                    <View className="flex-row justify-end">
                      <SubmitButton
                        label={isStarting ? submit.pending : submit.idle}
                        stepUp={CREATE}
                        testID="clone-start"
                      />
                    </View>
                  </View>
                ) : (
                  <Text className="text-sm text-typography-500">{explainPermission(CREATE)}</Text>
                )}
              </Section>
            </View>
          </View>
        </form.AppForm>
      )}
    </ScrollView>
  );
}

/**
 * Adds up the chosen clinics on each render, so the totals follow the selection. With none chosen
 * the three totals are hidden instead of showing zeros, while the lifetime and the warning remain,
 * as they don't depend on the choice.
 */
function Review({ chosen }: { chosen: CloneFormValues['organizations'] }) {
  const { locale } = useLocale();
  const { sayNumber } = useNumberFormat();
  const { patients, members, bytes } = reviewTotals(chosen);
  return (
    <View className="gap-3">
      <View testID="clone-review">
        {chosen.length > 0 && (
          <>
            <SummaryRow label={review.patients} value={sayNumber(patients)} />
            <SummaryRow label={review.members} value={sayNumber(members)} />
            <SummaryRow label={review.size} value={formatBytes(bytes, locale)} />
          </>
        )}
        <SummaryRow label={review.expiryLabel} value={`بعد ${sayNumber(CLONE_LIFETIME_DAYS)} أيام`} />
      </View>
      <NoticeBox tone="warning" icon={TriangleAlert}>
        {review.warning}
      </NoticeBox>
    </View>
  );
}
