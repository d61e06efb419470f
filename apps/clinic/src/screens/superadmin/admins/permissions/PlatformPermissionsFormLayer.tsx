/*
 * Edits one operator's permissions as a set of differences. The boxes show what the operator has
 * now, with the clicks made here laid on top, and saving sends one request per planned change once
 * the second factor is confirmed. `planChanges` decides both whether there is anything to save and
 * what is sent. The parent may pass a newer `admin` at any time, while the clicks and the reason
 * last until it gives the form another key. Owners get a banner in place of the form.
 */
import { platformRoleDefaultPairs } from '@quorvelane/domain/platformPermissions';
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { REASON_LENGTH } from '@quorvelane/superadmin-db/reasonLength';
import Info from 'lucide-react-native/icons/info';
import { useCallback, useMemo, useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { FooterError } from '#/components/forms/appForm/FormFooter';
import { canLeaveForm } from '#/components/forms/canLeaveForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { useAskBeforeUnload } from '#/components/forms/useAskBeforeUnload';
import { useFormError } from '#/components/forms/useFormError';
import { Icon } from '#/components/Icon';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { ResponsiveLayer, ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { usePlatformStepUp } from '#/screens/superadmin/frame/usePlatformStepUp';
import { adminDisplayName } from '../adminDisplayName';
import { useClearAdminOverride, useSetAdminOverride } from '../adminQueries';
import { GRANT } from '../grant';
import { OWNER_PERMISSIONS_NOT_EDITABLE, PlatformOwnerBanner } from '../PlatformOwnerBanner';
import { PlatformPermissionGroups } from './PlatformPermissionGroups';
import { afterToggle, effectiveValues, type PlatformPermissionValues, planChanges } from './permissionChanges';

type Props = { admin: PlatformAdmin; isOpen: boolean; onClose: () => void };

const NOTHING: PlatformPermissionValues = {};

/** Edits an operator's permissions, which may differ from those of their roles. */
export function PlatformPermissionsFormLayer({ admin, isOpen, onClose }: Props) {
  // Only the boxes that were changed here: all others follow what other owners change meanwhile.
  const [touched, setTouched] = useState(NOTHING);
  const [reason, setReason] = useState('');
  const reasonBox = useRef<TextInput>(null);
  const [isSaving, setIsSaving] = useState(false);
  const { error, setError, clearError } = useFormError();
  const { guard } = usePlatformStepUp(GRANT, { reason: 'لتعديل صلاحيات مشرف على المنصّة' });
  const { mutateAsync: setOverride } = useSetAdminOverride();
  const { mutateAsync: clearOverride } = useClearAdminOverride();

  // Recomputed when the list brings a new `admin`, which is how changes by others reach the
  // untouched boxes.
  const now = useMemo(() => effectiveValues(admin), [admin]);
  const defaults = useMemo(() => platformRoleDefaultPairs(admin.roles), [admin.roles]);
  // Builds on the previous state, so that quick clicks in a row don't overwrite one another. `now`
  // is a dependency because a reload changes the state that a click is applied to.
  const toggle = useCallback(
    (key: string, isOn: boolean) => setTouched((before) => afterToggle(before, now, key, isOn)),
    [now],
  );
  const isOwner = admin.roles.includes('superadmin_owner');
  // Asks the plan and doesn't look whether `touched` is empty: a box that was clicked on and off
  // again needs no request, so it must neither enable saving nor hold up closing.
  const isChanged = !isOwner && planChanges(admin, touched).length > 0;
  useAskBeforeUnload(() => isOpen && isChanged);

  // Others may have changed something while the second factor was asked for.
  const latest = useRef(admin);
  // Written on each render. `sendChanges` belongs to the render in which the button was pressed,
  // so its own `admin` may be outdated by the time it runs.
  latest.current = admin;
  // Runs inside the guard, so the plan is made after the confirmation. `touched` can't go stale in
  // the same way, because the boxes have no `onToggle` while saving.
  const sendChanges = async () => {
    const { userId } = admin;
    const typed = reason.trim();
    // One after another: if one is refused, all before it are saved, and none after it.
    for (const { permission, effect } of planChanges(latest.current, touched)) {
      // A blank reason is replaced by a default text, one for clearing an exception and one for
      // setting it.
      if (effect === 'clear') await clearOverride({ userId, permission, reason: typed || 'مواءمة الصلاحية مع الدور' });
      else await setOverride({ userId, permission, effect, reason: typed || 'تعديل صلاحيات مشرف المنصّة' });
    }
  };
  const save = async () => {
    clearError();
    setIsSaving(true);
    try {
      // If `ran` is false, nothing was sent: the form stays open with its entries and says so. A
      // refused request throws instead and ends up in the `catch`.
      const { ran } = await guard(sendChanges);
      if (ran) onClose();
      else setError('لم يكتمل تأكيد الهوية، ولم تُحفظ الصلاحيات.');
    } catch (failure) {
      setError(errorMessage(failure, 'تعذّر حفظ الصلاحيات'));
    }
    // Reached after failures too, since the `catch` doesn't rethrow. Otherwise the form would stay
    // locked after a refusal.
    setIsSaving(false);
  };

  // The layer scrolls by itself only for the banner, as the form brings its own scroll view. In
  // the boxes' values `touched` comes last and wins: if `now` has a permission on and it was
  // switched off here, the box is off.
  return (
    <ResponsiveLayer
      size="xl"
      title={`صلاحيات ${adminDisplayName(admin)}`}
      isOpen={isOpen}
      onClose={onClose}
      canClose={() => canLeaveForm({ isSubmitting: isSaving, isDirty: isChanged })}
      initialFocusRef={reasonBox}
      useScrollView={isOwner}
      footer={
        !isOwner && (
          <View className="flex-1">
            <View testID="platform-permissions-error">
              <FooterError error={error ?? undefined} />
            </View>
            <FormButtons
              save={
                <Button
                  className="min-w-28"
                  isDisabled={!isChanged || isSaving}
                  onPress={save}
                  testID="platform-permissions-submit"
                >
                  <ButtonText>{isSaving ? 'جارٍ الحفظ…' : 'حفظ'}</ButtonText>
                </Button>
              }
              beside={<CancelButton isDisabled={isSaving} testID="platform-permissions-cancel" />}
            />
          </View>
        )
      }
    >
      {isOwner ? (
        <PlatformOwnerBanner
          message={OWNER_PERMISSIONS_NOT_EDITABLE}
          onClose={onClose}
          testID="platform-permissions-owner-banner"
        />
      ) : (
        <ResponsiveLayerScrollView testID="platform-permissions-layer">
          <PlatformPermissionGroups
            values={{ ...now, ...touched }}
            defaults={defaults}
            onToggle={isSaving ? undefined : toggle}
          />
          <View className="gap-3 px-4 pt-3 pb-4">
            <View className="flex-row items-center gap-2">
              <Icon as={Info} className="size-4 text-info-700" />
              <Text className="flex-1 text-typography-600 text-xs">
                كل تغيير هنا يُسجَّل في سجلّ تدقيق المنصّة. الصلاحية المطابقة للدور لا تُنشئ تجاوزًا.
              </Text>
            </View>
            <LabelledTextBox
              ref={reasonBox}
              multiline
              label="سبب التغيير"
              isValidatable={false}
              placeholder="مثال: تتولّى تنبيهات الأعطال في المناوبة الليلية"
              maxLength={REASON_LENGTH.max}
              value={reason}
              onChangeText={setReason}
              isReadOnly={isSaving}
              testID="platform-permissions-reason"
            />
          </View>
        </ResponsiveLayerScrollView>
      )}
    </ResponsiveLayer>
  );
}
