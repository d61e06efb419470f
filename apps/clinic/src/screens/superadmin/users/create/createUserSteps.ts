/*
 * Sets the order of the wizard's steps for creating a user, and the form fields that belong to
 * each.
 */
import type { CreateUserFormValues } from '@quorvelane/superadmin-db/accountForms';
import type { FormWizardStep } from '#/components/forms/appForm/useFormWizard';

type CreateUserStep = Omit<FormWizardStep<CreateUserFormValues>, 'fields'> & {
  id: 'identity' | 'profile' | 'clinic' | 'roles' | 'review';
  /**
   * The keys are checked against the form's values, so a renamed field fails to compile here.
   */
  fields: readonly (keyof CreateUserFormValues)[];
};

export const CREATE_USER_STEPS: readonly CreateUserStep[] = [
  {
    id: 'identity',
    title: 'الهوية',
    fields: ['hasEmail', 'hasPhone', 'email', 'phone', 'autoConfirmEmail', 'autoConfirmPhone'],
  },
  { id: 'profile', title: 'الاسم', fields: ['firstName', 'lastName'] },
  {
    id: 'clinic',
    title: 'العيادة',
    fields: ['organizationMode', 'organizationId', 'organizationName', 'organizationDescription'],
  },
  {
    id: 'roles',
    title: 'الأدوار',
    fields: ['roles'],
    // Roles are held in a clinic, so the step is off without one; the summary omits its roles row
    // on the same condition.
    isEnabled: ({ organizationMode }) => organizationMode !== 'none',
  },
  { id: 'review', title: 'المراجعة', fields: [] },
];
