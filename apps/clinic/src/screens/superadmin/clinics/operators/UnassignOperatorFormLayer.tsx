/*
 * Renders a form layer that asks for a reason and then ends one operator's assignment to one
 * clinic. It takes the same path as the form for assigning: the schema checks the values, then
 * `save` runs the mutation under the step-up for `ASSIGN`, and the footer shows the error. The
 * operator is fixed by a prop, so the reason is the only field.
 */
import type { ClinicOperator } from '@quorvelane/superadmin-db/answers';
import { unassignClinicFormSchema } from '@quorvelane/superadmin-db/clinicAssignments';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { Text } from '#/components/Text';
import { operatorName, useUnassignClinic } from './clinicOperators';
import { ASSIGN, useSaveAssignment } from './useSaveAssignment';

type Props = { orgId: string; orgName: string; operator: ClinicOperator; isOpen: boolean; onClose: () => void };

/** Ends an operator's assignment to a clinic. */
export function UnassignOperatorFormLayer({ orgId, orgName, operator, isOpen, onClose }: Props) {
  // Worked out once for both the title and the explanation, so that they name the operator alike,
  // also where the name is missing.
  const name = operatorName(operator);
  const { mutateAsync } = useUnassignClinic();
  const { error, save } = useSaveAssignment({
    reason: 'لإلغاء تكليف مشرف بالعيادة',
    failure: 'تعذّر إلغاء التكليف',
    logLine: 'Failed to unassign an operator',
    onClose,
  });
  const form = useAppForm({
    defaultValues: { reason: '' },
    validators: { onSubmit: unassignClinicFormSchema },
    // Both ids come from the props and only the reason from the form. The request is built inside
    // the callback, so nothing is sent until `save` calls it.
    onSubmit: ({ value }) =>
      save(() =>
        mutateAsync({ organizationId: orgId, operatorId: operator.userId, ...unassignClinicFormSchema.parse(value) }),
      ),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title={`إلغاء تكليف ${name}`}
      testID="unassign-operator"
      footer={<FormFooter submitLabel="إلغاء التكليف" error={error} stepUp={ASSIGN} />}
    >
      <Text className="mb-4 text-sm text-typography-500">
        {`لن يرى ${name} عيادة "${orgName}" بعد الآن، إلا إن كان قد أنشأها أو يملك صلاحية الاطّلاع على كل العيادات.`}
      </Text>
      <form.AppField name="reason">
        {(field) => <field.TextAreaField label="السبب" isRequired autoFocus testID="unassign-operator-reason" />}
      </form.AppField>
    </TanStackFormLayer>
  );
}
