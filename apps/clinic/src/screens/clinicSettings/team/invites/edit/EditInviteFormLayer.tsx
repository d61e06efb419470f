/*
 * Lets a member change an invitation that was already sent, in a form layer that stays usable
 * while colleagues edit the same invitation. The scope computed from the synced row and the user's
 * permissions decides between a refusal, the name alone, or the whole form. On saving, the values
 * are compared with a snapshot taken earlier, and only the differences go to the server. Its
 * answer can arrive before the synced row does, so local state bridges that gap for permissions
 * and removed contacts. The layer closes after a plain save and stays open if the server did more
 * than was asked.
 */
import { type MemberRole, parseRoles } from '@quorvelane/domain/permissions';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { useStore } from '@tanstack/react-form';
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { markFieldInvalid, useAppForm } from '#/components/forms/appForm/useAppForm';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { isUnanswered } from '#/library/api/isUnanswered';
import { trpc } from '#/library/api/trpc';
import { createLogger } from '#/library/logging/createLogger';
import { useCanConnectivity } from '#/library/permissions/connectivityChecker';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { NO_CONNECTION } from '#/library/session/getAuthErrorMessage';
import { forReader, gendered, type ReaderGender } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { useUser } from '#/library/user/userContext';
import { HonorificNameInput } from '#/records/team/HonorificNameInput';
import { honorificsForRole } from '#/records/team/honorifics';
import { inviteErrorCopy } from '#/screens/clinicSettings/team/refusals/inviteErrorCopy';
import { RefusalState } from '#/screens/clinicSettings/team/refusals/RefusalState';
import { translateInviteMutationError } from '#/screens/clinicSettings/team/refusals/translateInviteMutationError';
import { mergeClasses } from '#/utils/mergeClasses';
import { inviteEditScope } from '../inviteEditScope';
import { clearedContactCopy } from '../inviteFormModel';
import { savedInviteFormValues } from '../inviteMetadata';
import type { InviteRow } from '../inviteRow';
import { InviteContactFields } from '../wizard/InviteContactFields';
import { InvitePermissionsSection } from '../wizard/InvitePermissionsSection';
import { useCanCustomizeInvitePermissions } from '../wizard/useCanCustomizeInvitePermissions';
import {
  addableContacts,
  type ClearedContact,
  type ContactKind,
  contactOf,
  pendingClearedContacts,
} from './inviteContacts';
import { permissionsBase, type SavedPermissions, sendsPermissions, serializePermissions } from './invitePermissions';
import { toEditInviteValues, toInviteUpdate } from './toInviteUpdate';
import { useContactText } from './useContactText';
import { useInvitePermissionEdits } from './useInvitePermissionEdits';

const logger = createLogger('EditInviteFormLayer');

/**
 * The two texts differ only in the verb that addresses the reader, masculine first and feminine
 * second; Result picks one with forReader.
 */
const NEW_CODE = gendered(
  'أُنشئ لها رمز جديد، ولم يعد السابق صالحًا. شارك الجديد من قائمة الدعوات.',
  'أُنشئ لها رمز جديد، ولم يعد السابق صالحًا. شاركي الجديد من قائمة الدعوات.',
);

/**
 * Set only if a save rotated the code or removed a contact; any other successful save closes the
 * layer instead.
 */
type ResultNotice = {
  codeRotated: boolean;
  /**
   * The contact is text formatted at the moment of saving, so the notice can still name it after
   * the synced row has lost it.
   */
  contactsCleared: { kind: ContactKind; reason: string | undefined; contact: string }[];
};

type Props = {
  /** The latest state of the synced row. */
  invite: InviteRow;
  organizationId: string;
  isOpen: boolean;
  onClose: () => void;
};

/** Edits a sent invitation: the name, the permissions, and contacts that it lacks. */
export function EditInviteFormLayer({ invite, organizationId, isOpen, onClose }: Props) {
  const { userId } = useUser();
  const checker = usePermissionChecker();
  const readerGender = useReaderGender();
  const isOnline = useCanConnectivity({ requires: 'online' });
  const contactText = useContactText();
  // A snapshot from the first render, which later syncs leave alone. If a colleague renames the
  // invitation while this form is open and the user doesn't touch the name, the name still equals
  // the snapshot and isn't sent, so the colleague's change survives. Passing another invitation to
  // a mounted layer would keep the old snapshot; that needs a remount.
  const [began, setBegan] = useState(() => toEditInviteValues(invite));
  const [error, setError] = useState<string>();
  const [notice, setNotice] = useState<ResultNotice>();
  // Stands in for the row's permissions after a save, until the row's own permissions differ from
  // what they were at that time.
  const [savedPermissions, setSavedPermissions] = useState<SavedPermissions>();
  const [cleared, setCleared] = useState<readonly ClearedContact[]>([]);

  const roles = useMemo(() => parseRoles(invite.roles), [invite.roles]);
  // The identity of this object matters: useInvitePermissionEdits compares it with === to notice
  // changes made elsewhere. A new object on each render would look like a new change each time and
  // set state during every render.
  const savedFormValues = useMemo(() => savedInviteFormValues(invite.metadata), [invite.metadata]);
  // Without a user id or a checker the scope is 'full', so the form shows while permissions load
  // and the server has the last word.
  const scope = inviteEditScope({ organizationId, actorUserId: userId, checker, roles, savedFormValues });
  const canCustomize = useCanCustomizeInvitePermissions();
  // Drops a removed contact as soon as the row no longer holds the removed value, whether it is
  // empty by then or has a new one.
  const pending = pendingClearedContacts(cleared, invite);
  // A contact removed a moment ago can be added again at once, even though the row still shows it.
  const addable = addableContacts(
    invite,
    pending.map(({ kind }) => kind),
  );
  const isFull = scope === 'full';
  // These flags both hide the contact fields and keep their values out of the update, so a contact
  // typed before the scope narrowed isn't sent.
  const canAddEmail = isFull && addable.email;
  const canAddPhone = isFull && addable.phone;
  const canCustomizePermissions = isFull && canCustomize;

  const form = useAppForm({
    defaultValues: began,
    // Reads dirty, which is declared further down; that works because submitting happens only
    // after the render has finished.
    onSubmit: async ({ value }) => {
      setError(undefined);
      // Clears the result of an earlier save, which would otherwise stand beside the error if this
      // one fails.
      setNotice(undefined);
      // Permissions that were changed and then changed back give the same result as the seeded
      // ones, so they aren't dirty and aren't sent.
      const isPermissionsSent = sendsPermissions({ permissionsEditable: canCustomizePermissions, dirty });
      const update = toInviteUpdate(began, value, { canAddEmail, canAddPhone, sendsPermissions: isPermissionsSent });
      // Undefined if permissions aren't part of this update. An empty object still counts as sent
      // below, since it is truthy.
      const sentFormValues = update.metadata?.formValues;
      try {
        const answer = await trpc.invite.updateDetails.mutate({ organizationId, inviteId: invite.id, ...update });
        if (sentFormValues) {
          // Remembers the row's permissions as they were before this save. While the row still
          // serializes to that text, permissionsBase returns the sent values, so the old
          // permissions aren't mistaken for a colleague's change.
          setSavedPermissions({ values: sentFormValues, syncedAtSave: serializePermissions(savedFormValues) });
        }
        const kinds = answer.contactsCleared ?? [];
        const contactsCleared = kinds.map((kind) => ({
          kind,
          reason: answer.contactsClearedBecause?.[kind],
          contact: contactText(invite, kind),
        }));
        // Earlier removals stay unless this save added the contact again or the server removed it
        // once more. Example: the address was removed before, and this save sends a new one; it
        // leaves the list, and its field isn't offered again while the row still holds the old
        // address.
        setCleared([
          ...pending.filter(({ kind }) => !update[kind] && !kinds.includes(kind)),
          ...kinds.flatMap((kind) => {
            // If the row has no such contact by now, nothing needs remembering: an empty contact
            // can be added anyway.
            const stored = contactOf(invite, kind);
            return stored ? [{ kind, value: stored }] : [];
          }),
        ]);
        if (!answer.codeRotated && kinds.length === 0) return onClose();
        setNotice({ codeRotated: answer.codeRotated, contactsCleared });
        // The row may not have synced yet, so the name and honorific come from what was submitted.
        // The contact fields start empty, and the permissions are absent, so the next save leaves
        // them out unless they are edited again.
        const saved = { ...toEditInviteValues(invite), name: value.name, honorific: value.honorific };
        // The snapshot and the form must move on together: toInviteUpdate compares the two, and an
        // old snapshot would make the next save send the same name again.
        setBegan(saved);
        form.reset(saved);
      } catch (failure) {
        logger.error('Failed to update invite', failure);
        // Gets the checker without the organization lock, as inviteEditScope does, so the message
        // rests on the same permissions as the form. What was sent is passed along too, to explain
        // a refusal of exactly those changes.
        const { message, field } = translateInviteMutationError(failure, 'edit', readerGender, {
          organizationId,
          actorUserId: userId ?? undefined,
          checker: checker?.withoutOrgLock(),
          roles,
          savedFormValues,
          sentFormValues,
          addedContact: Boolean(update.email || update.phone),
        });
        // If the server gave no answer, the message is about the connection, whatever the
        // translation says.
        setError(isUnanswered(failure) ? NO_CONNECTION : message);
        if (field) markFieldInvalid(form, field, message);
      }
    },
  });
  // Subscribes to all values, so each edit renders again; the effect below relies on that to clear
  // an outdated error.
  const values = useStore(form.store, (state) => state.values);
  // Edits make a round trip: the editor reports them, onEdit stores them in the form, and they
  // return here as edited. From these and the base, the hook decides whether to restart the
  // editor, keep the edits and warn, or drop them from the update.
  const { dirty, editorKey, editor, isOutrun, isDiscarded } = useInvitePermissionEdits({
    roles,
    base: permissionsBase(savedFormValues, savedPermissions),
    editable: canCustomizePermissions,
    edited: values.permissionFormValues,
    onEdit: (edited) => form.setFieldValue('permissionFormValues', edited),
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: an error no longer applies once the values have changed
  useEffect(() => setError(undefined), [values]);

  // Replaces the fields and removes the footer, so a refused user has no button to save with.
  const isRefused = scope === 'none';
  return (
    <TanStackFormLayer
      form={form}
      title="تعديل الدعوة"
      size="lg"
      className={mergeClasses(canCustomizePermissions && 'md:max-w-[900px]')}
      isOpen={isOpen}
      onClose={onClose}
      testID="edit-invite"
      footer={
        isRefused ? undefined : (
          <View className="flex-1 gap-1">
            {/* In the footer, to be visible wherever the form was scrolled to. */}
            {notice && <Result {...notice} readerGender={readerGender} />}
            <FormFooter error={error} />
          </View>
        )
      }
    >
      {isRefused ? (
        <RefusalState
          title="لا يمكنك تعديل هذه الدعوة"
          subtitle={inviteErrorCopy(readerGender).editRoleBeyond}
          onClose={onClose}
          testID="edit-invite-refused"
        />
      ) : (
        // A small gap, since each field reserves space for its error message.
        <View className="gap-1">
          {!isOnline && (
            <NoticeBox tone="warning" icon={WifiOff} role="status">
              يلزم الاتصال بالإنترنت لحفظ التعديلات. يبقى ما أدخلته هنا حتى يعود الاتصال.
            </NoticeBox>
          )}
          <form.AppField name="honorific">
            {(title) => (
              <form.AppField name="name">
                {(name) => (
                  <HonorificNameInput
                    label="اسم العضو الجديد"
                    placeholder="مثال: هالة قبّاني"
                    name={name.state.value}
                    onChangeName={name.handleChange}
                    onBlurName={name.handleBlur}
                    honorific={values.honorific}
                    onChangeHonorific={title.handleChange}
                    choices={honorificsForRole(roles[0])}
                    maxLength={TEXT_LIMITS.personName}
                    readerGender={readerGender}
                    testID="edit-invite-name"
                  />
                )}
              </form.AppField>
            )}
          </form.AppField>
          {scope === 'name_only' && (
            <NoticeBox tone="info" icon={Info} isOutlined>
              تمنح هذه الدعوة صلاحيات ليست لديك، فلا يمكنك أن تغيّر فيها غير الاسم.
            </NoticeBox>
          )}
          {(canAddEmail || canAddPhone) && (
            <View className="gap-1">
              <Text className="font-semibold">إضافة إلى الدعوة</Text>
              <InviteContactFields
                form={form}
                hasEmail={values.hasEmail}
                hasPhone={values.hasPhone}
                hideEmail={!canAddEmail}
                hidePhone={!canAddPhone}
                testIDPrefix="edit-invite"
              />
            </View>
          )}
          {isDiscarded && (
            <NoticeBox tone="warning" icon={TriangleAlert} role="status">
              لم تعد لديك صلاحية تغيير صلاحيات هذه الدعوة، فلن يُحفظ ما غيّرته منها.
            </NoticeBox>
          )}
          {canCustomizePermissions && (
            <View className="-mx-4">
              <Text className="px-4 font-semibold">الصلاحيات</Text>
              {isOutrun && (
                <View className="px-4 pt-2">
                  <NoticeBox tone="warning" icon={TriangleAlert} role="status">
                    غيّر أحد زملائك صلاحيات هذه الدعوة الآن. عند الحفظ يحلّ ما اخترته هنا محلّها.
                  </NoticeBox>
                </View>
              )}
              <InvitePermissionsSection
                key={editorKey}
                role={roles[0] as MemberRole | undefined}
                organizationId={organizationId}
                {...editor}
              />
            </View>
          )}
        </View>
      )}
    </TanStackFormLayer>
  );
}

/** What the server changed in addition, because the invitation grants more now: a new code, removed contacts. */
const Result = ({ codeRotated, contactsCleared, readerGender }: ResultNotice & { readerGender: ReaderGender }) => (
  <NoticeBox tone="info" icon={Info} role="status" testID="edit-invite-result">
    <View className="gap-1">
      <Text className="font-semibold text-info-800 text-sm">حُفظت التعديلات.</Text>
      {codeRotated && <Text className="text-info-800 text-sm">{forReader(NEW_CODE, readerGender)}</Text>}
      {contactsCleared.map(({ kind, reason, contact }) => (
        <Text key={kind} className="text-info-800 text-sm">
          {clearedContactCopy(kind, reason, readerGender, contact)}
        </Text>
      ))}
    </View>
  </NoticeBox>
);
