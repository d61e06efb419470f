/*
 * Shows the clinic and role fields in a layer and saves the user's membership. On submit, the
 * schema checks the values first; only valid ones reach save, which is given the mutation as a
 * callback. The error from useSaveAccount is shown in the footer.
 */
import {
  ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS,
  assignToOrganizationFormSchema,
} from '@quorvelane/superadmin-db/accountForms';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { useAssignUserToOrganization } from '../userData';
import { ORGANIZATION_FIELD_MAP, OrganizationFields } from './OrganizationFields';
import type { UserLayerProps } from './UserLayerProps';
import { useSaveAccount } from './useSaveAccount';

/** Makes a user a member of a clinic, or opens one for them. */
export function AssignToOrganizationFormLayer({ userId, userLabel, isOpen, onClose }: UserLayerProps) {
  const { mutateAsync } = useAssignUserToOrganization();
  // Unlike the layers for e-mail address, phone number and password, this one passes no stepUp,
  // neither here nor to the footer.
  const { error, save } = useSaveAccount({
    permission: { on: 'team_members', action: 'create' },
    failure: 'تعذّر ضمّ المستخدم إلى العيادة.',
    logLine: 'Failed to assign user to organization',
    onClose,
  });
  const form = useAppForm({
    defaultValues: ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS,
    validators: { onSubmit: assignToOrganizationFormSchema },
    // TanStack Form hands over the values as they were entered, not the schema's output, so they
    // are parsed again to send what the schema returns.
    onSubmit: ({ value }) => save(() => mutateAsync({ userId, ...assignToOrganizationFormSchema.parse(value) })),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title="ضمّ إلى عيادة"
      about={userLabel}
      testID="assign-to-organization"
      footer={<FormFooter submitLabel="ضمّ" error={error} />}
    >
      <OrganizationFields form={form} fields={ORGANIZATION_FIELD_MAP} allowNone={false} section="all" />
    </TanStackFormLayer>
  );
}
