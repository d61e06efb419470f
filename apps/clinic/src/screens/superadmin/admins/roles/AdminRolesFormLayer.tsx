/*
 * Edits the roles of an existing operator while other owners may be editing them too. The form is
 * treated as a set of differences from the roles it last followed: when new roles arrive through
 * `admin`, an effect carries these differences over, and on submit they are applied once more to
 * freshly read roles. The complete list is then sent under an identity check. For an owner, a
 * banner takes the place of the fields and the footer.
 */
import { platformRoleOptions } from '@quorvelane/domain/permissions/platform/platformTexts';
import { PLATFORM_ROLES, type PlatformRole } from '@quorvelane/domain/platformPermissions';
import { ADMIN_ROLES_FORM_DEFAULTS, adminRolesFormSchema } from '@quorvelane/superadmin-db/adminForms';
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { Text } from '#/components/Text';
import { usePlatformStepUp } from '#/screens/superadmin/frame/usePlatformStepUp';
import { adminDisplayName } from '../adminDisplayName';
import { readAdminRoles, useSetAdminRoles } from '../adminQueries';
import { GRANT } from '../grant';
import { OWNER_ROLES_NOT_EDITABLE, PlatformOwnerBanner } from '../PlatformOwnerBanner';

const OPTIONS = platformRoleOptions('admin-role');

type Roles = readonly PlatformRole[];

/** The roles as they are now, with what was ticked and unticked here since `before`. */
const mergeRoles = ({ before, chosen, now }: Record<'before' | 'chosen' | 'now', Roles>): PlatformRole[] =>
  PLATFORM_ROLES.filter((role) => {
    // Touched means that `before` and `chosen` disagree about the role. With before [A, B], chosen
    // [A] and now [A, B, C], only B is touched: it follows `chosen` and goes, while A and C follow
    // `now`, giving [A, C].
    const isTouched = before.includes(role) !== chosen.includes(role);
    return (isTouched ? chosen : now).includes(role);
  });

type Props = { admin: PlatformAdmin; isOpen: boolean; onClose: () => void };

/** Changes an operator's roles. Without any, they are no operator any more. */
export function AdminRolesFormLayer({ admin, isOpen, onClose }: Props) {
  const { userId, roles } = admin;
  const { error, setError, clearError } = useFormError();
  const { mutateAsync: setRoles } = useSetAdminRoles();
  const { guard } = usePlatformStepUp(GRANT, { reason: 'لتعديل أدوار مشرف على المنصّة' });
  // The roles that the form's ticks are measured against. It is a ref because the submit handler
  // must see the latest value even after its await, and because changing it needs no render.
  const followed = useRef(roles);

  const form = useAppForm({
    defaultValues: { ...ADMIN_ROLES_FORM_DEFAULTS, roles },
    validators: { onSubmit: adminRolesFormSchema },
    // No check for an empty list is made here, unlike when somebody is promoted: unticking
    // everything is how access is withdrawn.
    onSubmit: async ({ value }) => {
      clearError();
      try {
        const { ran } = await guard(async () => {
          // All roles are sent: without this merge, one that another owner has withdrawn meanwhile would come back.
          const now = await readAdminRoles(userId);
          // Takes the roles from the live form, not from `value`, since they must match
          // `followed.current`. Suppose followed is [A], the submitted value is [A, B], and C
          // arrives during the identity check: the effect makes them [A, C] and [A, B, C].
          // Comparing the old [A, B] with [A, C] would look as if C had been unticked here, and
          // would withdraw it.
          const changed = mergeRoles({ before: followed.current, chosen: form.state.values.roles, now });
          await setRoles({ userId, roles: changed, reason: value.reason.trim() });
        });
        // The layer stays open with its ticks when the identity check was not completed, so the
        // operator can submit again.
        if (ran) onClose();
        else setError('لم يكتمل تأكيد الهوية، ولم تُحفظ التغييرات.');
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر تعديل الأدوار'));
      }
    },
  });

  // Keeps what was changed in this form: all other roles follow what other owners change meanwhile.
  useEffect(() => {
    // The old roles are needed for the merge, so they are taken before the ref moves on. The ref
    // moves even if the lists turn out equal.
    const before = followed.current;
    followed.current = roles;
    // A refetch may bring a new array with the same roles; the form is then left alone. This also
    // covers the first run, where both are the same array.
    if (before.join() === roles.join()) return;
    form.setFieldValue('roles', (chosen) => mergeRoles({ before, chosen, now: roles }));
  }, [form, roles]);

  // Read from the current roles, so the form gives way to the banner if the operator becomes an
  // owner while it is open.
  const isOwner = roles.includes('superadmin_owner');
  return (
    <TanStackFormLayer
      form={form}
      title={`أدوار ${adminDisplayName(admin)}`}
      isOpen={isOpen}
      onClose={onClose}
      testID="admin-roles-layer"
      footer={
        !isOwner && (
          <View className="flex-1">
            <FormFooter error={error ?? undefined} />
          </View>
        )
      }
    >
      {isOwner ? (
        <PlatformOwnerBanner message={OWNER_ROLES_NOT_EDITABLE} onClose={onClose} testID="admin-roles-owner-banner" />
      ) : (
        <>
          <form.AppField name="roles">
            {(field) => (
              <field.CheckboxGroupField
                variant="tile"
                label="الأدوار على المنصّة"
                helperText="الدور يمنح مجموعة صلاحيات كاملة. أزل كل الأدوار لسحب وصول المشرف تمامًا."
                options={OPTIONS}
              />
            )}
          </form.AppField>
          <Text className="mb-3 text-typography-600 text-xs">
            لا يمكنك منح دور يتضمّن صلاحيات لا تملكها أنت، ولا تعديل أدوارك أنت.
          </Text>
          <form.AppField name="reason">
            {(field) => (
              <field.TextAreaField
                label="سبب التغيير"
                placeholder="مثال: انضمّ إلى فريق الدعم"
                testID="admin-roles-reason"
              />
            )}
          </form.AppField>
        </>
      )}
    </TanStackFormLayer>
  );
}
