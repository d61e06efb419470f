/*
 * Renders a form layer in which one of the available operators is picked and a reason is given. On
 * submit the form's schema checks the values first, then `save` runs the mutation from
 * `useAssignClinic` under the step-up for `ASSIGN`. The error that `save` leaves behind is shown
 * in the footer, next to the submit button.
 */
import type { ClinicOperator } from '@quorvelane/superadmin-db/answers';
import { assignClinicFormSchema } from '@quorvelane/superadmin-db/clinicAssignments';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { Text } from '#/components/Text';
import { operatorName, operatorRoles, useAssignClinic } from './clinicOperators';
import { ASSIGN, useSaveAssignment } from './useSaveAssignment';

type Props = {
  orgId: string;
  orgName: string;
  /** The operators who can still be assigned. */
  available: readonly ClinicOperator[];
  isOpen: boolean;
  onClose: () => void;
};

/**
 * The user's id becomes the value, so the chosen option can go into `operatorId` as it is.
 * `filter(Boolean)` drops an empty roles text: the name "Huda" without roles gives "Huda", not
 * "Huda — ".
 */
const toOption = (operator: ClinicOperator) => ({
  value: operator.userId,
  label: [operatorName(operator), operatorRoles(operator)].filter(Boolean).join(' — '),
  testID: `assign-operator-${operator.userId}`,
});

/** Assigns an operator to a clinic. */
export function AssignOperatorFormLayer({ orgId, orgName, available, isOpen, onClose }: Props) {
  const { mutateAsync } = useAssignClinic();
  const { error, save } = useSaveAssignment({
    reason: 'لتكليف مشرف بالعيادة',
    failure: 'تعذّر تكليف المشرف',
    logLine: 'Failed to assign an operator',
    onClose,
  });
  // The first available operator is selected from the start; `?.` and `??` keep an empty list from
  // throwing here.
  const form = useAppForm({
    defaultValues: { operatorId: available[0]?.userId ?? '', reason: '' },
    validators: { onSubmit: assignClinicFormSchema },
    // The form hands over the values as they were entered, so they are parsed again to send the
    // schema's output. The mutation sits in a callback because calling it directly would send the
    // request before `save` could ask for the second factor.
    onSubmit: ({ value }) => save(() => mutateAsync({ organizationId: orgId, ...assignClinicFormSchema.parse(value) })),
  });
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      title={`تكليف مشرف بعيادة "${orgName}"`}
      testID="assign-operator"
      footer={<FormFooter submitLabel="تكليف" error={error} stepUp={ASSIGN} />}
    >
      <Text className="mb-4 text-sm text-typography-500">
        سيرى المشرف هذه العيادة وأعضاء فريقها، ويتصرّف فيها بحسب صلاحياته على المنصّة.
      </Text>
      <View className="gap-1">
        <form.AppField name="operatorId">
          {(field) => <field.RadioGroupField label="المشرف" options={available.map(toOption)} />}
        </form.AppField>
        <form.AppField name="reason">
          {(field) => (
            <field.TextAreaField
              label="السبب"
              isRequired
              placeholder="مثال: متابعة العيادة بعد التسجيل الذاتي"
              autoFocus
              testID="assign-operator-reason"
            />
          )}
        </form.AppField>
      </View>
    </TanStackFormLayer>
  );
}
