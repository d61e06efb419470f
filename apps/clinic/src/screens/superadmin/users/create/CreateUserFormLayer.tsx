/*
 * Guides the operator through creating an account in steps: contacts, name, clinic, roles and a
 * review. One form holds the values of all steps, the wizard decides from them and the stepper
 * which step is current, and the layer shows the fields of that step. On submission the step-up
 * guard runs first, then the parsed values are sent, and on success the layer closes before the
 * new id is handed to onCreated. A failure or an unfinished confirmation leaves the layer open
 * with its values and a message.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import {
  CREATE_USER_FORM_DEFAULTS,
  type CreateUserFormValues,
  createUserFormSchema,
} from '@quorvelane/superadmin-db/accountForms';
import { useStore } from '@tanstack/react-form';
import { useState } from 'react';
import { GatedField } from '#/components/forms/appForm/GatedField';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useFormWizard } from '#/components/forms/appForm/useFormWizard';
import { useStepper } from '#/components/forms/appForm/useStepper';
import { WizardLayer } from '#/components/forms/appForm/WizardLayer';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { createLogger } from '#/library/logging/createLogger';
import type { AddingFormProps } from '#/screens/superadmin/frame/AddingScreen';
import { SummaryRows } from '#/screens/superadmin/frame/SummaryRows';
import { usePlatformStepUp } from '#/screens/superadmin/frame/usePlatformStepUp';
import { ORGANIZATION_FIELD_MAP, OrganizationFields } from '../edit/OrganizationFields';
import { roleLabel } from '../memberRoles';
import { useCreateUser } from '../userData';
import { buildCreateUserSummary } from './buildCreateUserSummary';
import { CREATE_USER_STEPS } from './createUserSteps';
import { PasteIdentity } from './PasteIdentity';

const logger = createLogger('SuperadminCreateUser');

/**
 * Exported so that the page of users checks the same permission for its button as the guard and
 * the layer use here.
 */
export const CREATE_USER = { on: 'users', action: 'create' } as const;

/**
 * Takes away the height kept for a checkbox's message and pulls it upwards, so the fields that
 * depend on the box stand close beneath it.
 */
const UNDER_BOX = '-mt-2 mb-2 min-h-0';

type Props = AddingFormProps & {
  /** Called with the new account's id, after the layer was closed. */
  onCreated?: (userId: string) => void;
};

/** Creates an account for somebody, with a clinic if they need one. */
export function CreateUserFormLayer({ isOpen, onOpen, onClose, onCreated, trigger }: Props) {
  const { mutateAsync } = useCreateUser();
  // The guard wraps the request in the submit handler. Its result tells whether the request ran at
  // all, which is separate from whether it succeeded.
  const { guard } = usePlatformStepUp(CREATE_USER, { reason: 'لإنشاء حساب لمستخدم آخر' });
  const { error, setError, clearError } = useFormError();
  const stepper = useStepper(CREATE_USER_STEPS);
  // The clinic's name is reported by OrganizationFields while the clinic is chosen, and kept here
  // because the review shows it in a later step.
  const [clinicName, setClinicName] = useState<string>();

  const form = useAppForm({
    defaultValues: CREATE_USER_FORM_DEFAULTS,
    validators: { onSubmit: createUserFormSchema },
    // The error may be about the value that is being corrected, such as an address that was taken.
    listeners: { onChange: clearError },
    // close is declared further down, which works because this handler runs only after the render
    // has finished.
    onSubmit: async ({ value }) => {
      clearError();
      try {
        // Validation checks the values but doesn't replace them, so they are parsed once more to
        // send the schema's output. Should the parsing throw, the catch below turns that into the
        // form's error too.
        const guarded = await guard(() => mutateAsync(createUserFormSchema.parse(value)));
        // Ends here if the operator didn't complete the confirmation. Nothing is reset, so they
        // can submit again without entering the values anew.
        if (!guarded.ran) return setError('لم يكتمل تأكيد الهوية، ولم يُنشأ المستخدم.');
        // The order is that of the onCreated contract: the layer is closed and the form emptied
        // first, and only then may the caller navigate to the new account.
        close();
        onCreated?.(guarded.result.userId);
      } catch (failure) {
        // The log gets the original failure, while the operator gets a readable message, with the
        // given sentence as the fallback.
        logger.error('Failed to create user', failure);
        setError(errorMessage(failure, 'تعذّر إنشاء المستخدم.'));
      }
    },
  });
  // Subscribes to the store, so that each change renders the component again. The disabled fields,
  // the wizard's steps and the review all depend on current values.
  const values = useStore(form.store, (state) => state.values);
  // The cast switches off type checking for the form argument, so a mismatch between this form and
  // the hook wouldn't be noticed by the compiler.
  const wizard = useFormWizard({ form: form as never, stepper, steps: CREATE_USER_STEPS, values });
  // Undefined if there is no current step, in which case none of the sections below is visible.
  const step = wizard.currentStep?.id;

  // Used for cancelling as well as after success. The component can stay mounted while its layer
  // is closed, so the values, the step and the error are put back here; otherwise the next account
  // would start with those of the last. The stepper's move isn't waited for.
  const close = () => {
    form.reset();
    void stepper.goTo('identity');
    clearError();
    onClose();
  };

  // The steps other than clinic and roles are mounted only while they are current. Their input
  // survives going back and forth because it lives in the form and not in the fields. The clinic
  // and roles steps are two sections of one component, which is merely hidden in the other steps.
  return (
    <WizardLayer
      form={form}
      wizard={wizard}
      title="مستخدم جديد"
      isOpen={isOpen}
      onOpen={onOpen}
      onClose={close}
      trigger={trigger}
      testID="create-user-wizard"
      className="h-[80%] md:h-[640px]"
      submitLabel="إنشاء المستخدم"
      backLabel="السابق"
      stepUp={CREATE_USER}
      error={error}
    >
      {/* Mounted in all steps: when it is mounted anew, it resets the roles to their defaults. */}
      <ResponsiveLayerScrollView
        className={step === 'clinic' || step === 'roles' ? undefined : 'hidden'}
        contentContainerClassName="p-4"
      >
        <OrganizationFields
          form={form}
          fields={ORGANIZATION_FIELD_MAP}
          allowNone
          section={step === 'roles' ? 'roles' : 'clinic'}
          onClinicName={setClinicName}
        />
      </ResponsiveLayerScrollView>
      {step === 'identity' && (
        <ResponsiveLayerScrollView contentContainerClassName="p-4">
          <PasteIdentity
            values={values}
            onApply={(contacts) => {
              // Only the contacts that were recognised are written, and a field that isn't among
              // them keeps its value. Object.entries widens the names to plain strings, hence the
              // cast back to the form's field names.
              for (const [name, value] of Object.entries(contacts)) {
                form.setFieldValue(name as keyof typeof contacts, value);
              }
            }}
          />
          <form.AppField name="hasEmail">
            {(field) => (
              <field.CheckboxField label="بريد إلكتروني" messageClassName={UNDER_BOX} testID="create-user-has-email" />
            )}
          </form.AppField>
          <GatedField isDisabled={!values.hasEmail}>
            <form.AppField name="email">
              {(field) => (
                <field.TextField
                  label="عنوان البريد الإلكتروني"
                  keyboardType="email-address"
                  autoCapitalize="none"
                  autoCorrect={false}
                  isDisabled={!values.hasEmail}
                  messageClassName="mb-1 min-h-0"
                  testID="create-user-email"
                />
              )}
            </form.AppField>
            <form.AppField name="autoConfirmEmail">
              {(field) => (
                <field.CheckboxField
                  label="اعتبار البريد الإلكتروني مؤكَّدًا"
                  isDisabled={!values.hasEmail}
                  messageClassName={UNDER_BOX}
                  testID="create-user-confirm-email"
                />
              )}
            </form.AppField>
          </GatedField>
          <form.AppField name="hasPhone">
            {(field) => (
              <field.CheckboxField label="رقم هاتف" messageClassName={UNDER_BOX} testID="create-user-has-phone" />
            )}
          </form.AppField>
          <GatedField isDisabled={!values.hasPhone}>
            <form.AppField name="phone">
              {(field) => (
                <field.PhoneField
                  label="الرقم"
                  isDisabled={!values.hasPhone}
                  messageClassName="mb-1 min-h-0"
                  testID="create-user-phone"
                />
              )}
            </form.AppField>
            <form.AppField name="autoConfirmPhone">
              {(field) => (
                <field.CheckboxField
                  label="اعتبار رقم الهاتف مؤكَّدًا"
                  isDisabled={!values.hasPhone}
                  messageClassName={UNDER_BOX}
                  testID="create-user-confirm-phone"
                />
              )}
            </form.AppField>
          </GatedField>
        </ResponsiveLayerScrollView>
      )}
      {step === 'profile' && (
        <ResponsiveLayerScrollView contentContainerClassName="p-4">
          <form.AppField name="firstName">
            {(field) => <field.TextField label="الاسم الأول" autoFocus testID="create-user-first-name" />}
          </form.AppField>
          <form.AppField name="lastName">
            {(field) => <field.TextField label="الكنية" testID="create-user-last-name" />}
          </form.AppField>
        </ResponsiveLayerScrollView>
      )}
      {step === 'review' && (
        <ResponsiveLayerScrollView contentContainerClassName="p-4">
          <Review values={values} clinicName={clinicName} />
        </ResponsiveLayerScrollView>
      )}
    </WizardLayer>
  );
}

function Review({ values, clinicName }: { values: CreateUserFormValues; clinicName: string | undefined }) {
  // The summary is built from the form's values, with two lookups for what they don't spell out:
  // the clinic's name, which is already known here, and the labels of the roles.
  const rows = buildCreateUserSummary(values, { clinicName: () => clinicName, roleLabel });
  // Only a filled phone row is changed, and as a copy. An empty one keeps its value, since it has
  // no number to isolate.
  return (
    <SummaryRows
      name="create-user"
      // Otherwise the "+" would stand behind the number.
      rows={rows.map((row) => (row.key === 'phone' && !row.isEmpty ? { ...row, value: isolateLtr(row.value) } : row))}
    />
  );
}
