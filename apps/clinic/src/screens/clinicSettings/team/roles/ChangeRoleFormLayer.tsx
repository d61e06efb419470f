/*
 * Shows a form in a layer that changes which roles a member has. The policy hook decides what is
 * rendered: a loading text while the policy is null, a refusal when no role set can be chosen, and
 * otherwise the role picker with a save footer. The starting roles are taken from the first policy
 * that arrives and kept in state, since both the check for changes and the save compare against
 * them. On submit the selection goes to saveRoles, which answers with an error text to show in the
 * footer, or with nothing, and then the layer closes.
 */
import { roleSetKey } from '@quorvelane/domain/teamPolicies';
import { useStore } from '@tanstack/react-form';
import { useState } from 'react';
import { View } from 'react-native';
import { z } from 'zod';
import { FieldShell } from '#/components/forms/appForm/FieldShell';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import type { FocusRef } from '#/components/layers/Modal.types';
import { Text } from '#/components/Text';
import { RefusalState } from '../refusals/RefusalState';
import { KeptRights } from './KeptRights';
import { MultiRolePicker } from './MultiRolePicker';
import { CHOOSE_A_ROLE, initialRolesOf, refusalOf, saveRoles } from './roleChange';
import { ROLE_CHANGE_REASON_AR } from './translateSetRolesError';
import { type RoleChangeTarget, useRoleChangePolicy } from './useRoleChangePolicy';

const schema = z.object({ roles: z.array(z.string()).min(1, CHOOSE_A_ROLE) });

type Props = RoleChangeTarget & {
  isOpen: boolean;
  onClose: () => void;
  targetName: string;
  finalFocusRef?: FocusRef;
};

/** The form that changes a member's roles. */
export default function ChangeRoleFormLayer({ isOpen, onClose, targetName, finalFocusRef, ...target }: Props) {
  const policy = useRoleChangePolicy(target);
  const [initialRoles, setInitialRoles] = useState<readonly string[]>();
  // Sets state during render, so that React renders again with the starting roles before it shows
  // the form. The check on initialRoles makes this happen once: without it each render would set
  // state again, and a policy recomputed later would move the baseline under the user's edits.
  if (policy && !initialRoles) setInitialRoles(initialRolesOf(policy, target.targetRoles));
  const [error, setError] = useState<string>();

  const form = useAppForm({
    defaultValues: { roles: [...(initialRoles ?? [])] },
    validators: { onSubmit: schema },
    onSubmit: async ({ value: { roles } }) => {
      // Narrows the types for the call below; without a policy there is no footer from which to
      // save.
      if (!policy || !initialRoles) return;
      // Clears the message of an earlier attempt, so that it does not stay on screen while the new
      // one runs.
      setError(undefined);
      const failure = await saveRoles({ membershipId: target.uoaId, policy, initialRoles, roles });
      if (failure) setError(failure);
      else onClose();
    },
  });
  const roles = useStore(form.store, ({ values }) => values.roles);
  const key = roleSetKey(roles);
  // Compares keys, not arrays: the default values are a copy of initialRoles, so the two arrays
  // are different objects even before the first edit.
  const isChanged = key !== '' && key !== roleSetKey(initialRoles ?? []);
  // Stays null while the policy loads, and is undefined when there is nothing to refuse. This is
  // why isForm below tests the policy as well as the refusal.
  const refusal = policy && refusalOf(policy);
  const isForm = policy && !refusal;
  return (
    <TanStackFormLayer
      form={form}
      isOpen={isOpen}
      onClose={onClose}
      finalFocusRef={finalFocusRef}
      title={`تعديل دور "${targetName}"`}
      testID="change-role"
      footer={
        isForm && (
          <View className="flex-1">
            <FormFooter error={error} isDisabled={!isChanged} />
          </View>
        )
      }
    >
      {!policy && <Text>جارٍ التحميل...</Text>}
      {refusal && <RefusalState title="لا يمكن تعديل الدور" subtitle={refusal} closeLabel="إلغاء" onClose={onClose} />}
      {isForm && (
        <View className="gap-3">
          <View>
            <Text role="heading" className="font-semibold">
              تعديل الدور
            </Text>
            <Text className="text-sm text-typography-600">
              اختر الدور الجديد للعضو. يحدد الدور الصلاحيات الافتراضيّة.
            </Text>
          </View>
          <form.AppField name="roles">
            {({ state, handleChange, handleBlur }) => (
              // A hint from the start, not an error: without a role, the save button is disabled.
              <FieldShell helperText={state.value.length === 0 ? CHOOSE_A_ROLE : undefined}>
                {() => (
                  <MultiRolePicker
                    value={state.value}
                    onChange={handleChange}
                    onBlur={handleBlur}
                    availability={policy.roleAvailability}
                    reasonStrings={ROLE_CHANGE_REASON_AR}
                    currentRoles={target.targetRoles}
                  />
                )}
              </FieldShell>
            )}
          </form.AppField>
          {isChanged && <KeptRights roles={roles} userId={target.targetUserId} />}
        </View>
      )}
    </TanStackFormLayer>
  );
}
