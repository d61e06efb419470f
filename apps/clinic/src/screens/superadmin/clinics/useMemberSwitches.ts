/*
 * Collects presses on members' switches as pending changes and sends them together when `save` is
 * called. `change` only edits local state; `save` sends one request per pending membership, then
 * keeps the refused ones pending with a message for each.
 */
import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { useState } from 'react';
import { errorMessage } from '#/components/forms/errorMessage';
import { useSetMemberDisabled } from './clinicMembers';

const without = <Value>(map: ReadonlyMap<string, Value>, keys: readonly string[]) =>
  new Map([...map].filter(([key]) => !keys.includes(key)));

export const isOwner = ({ roles }: ClinicMember) => roles.includes('owner');

/** The members of a clinic who are to be disabled or enabled, until that is saved. */
export const useMemberSwitches = (orgId: string) => {
  const { mutateAsync } = useSetMemberDisabled();
  /** The new values of `disabled` by the memberships' ids, in the order of the presses. */
  const [pending, setPending] = useState<ReadonlyMap<string, boolean>>(new Map());
  const [errors, setErrors] = useState<ReadonlyMap<string, string>>(new Map());
  const [isSaving, setIsSaving] = useState(false);

  const change = (member: ClinicMember, isActive: boolean) => {
    // An owner's switch has no effect, so an owner never gets into `pending`.
    if (isOwner(member)) return;
    const { membershipId } = member;
    const isDisabled = !isActive;
    setErrors((shown) => without(shown, [membershipId]));
    setPending((before) => {
      // Switching back to the stored value removes the entry instead of saving a change to
      // nothing. With `disabled` false, switching off stores true; switching on again gives false,
      // which equals the stored value, and the entry goes.
      if (isDisabled === member.disabled) return without(before, [membershipId]);
      // A new map is needed because React compares state by identity and would miss a change
      // inside the old one.
      return new Map(before).set(membershipId, isDisabled);
    });
  };

  const save = async () => {
    if (pending.size === 0) return;
    setIsSaving(true);
    const saved: string[] = [];
    const refused = new Map<string, string>();
    for (const [membershipId, disabled] of pending) {
      // Caught for each member, so one refusal doesn't stop the requests after it. They run one at
      // a time, in the map's order.
      try {
        await mutateAsync({ orgId, membershipId, disabled });
        saved.push(membershipId);
      } catch (error) {
        refused.set(membershipId, errorMessage(error, 'تعذّر تطبيق التغيير على هذا العضو'));
      }
    }
    // Refused changes stay pending, so the next `save` tries them again. Of three changes with one
    // refused, two are dropped here and one remains with its error.
    setPending((before) => without(before, saved));
    setErrors(refused);
    setIsSaving(false);
  };

  return { pending, errors, isSaving, change, save };
};
