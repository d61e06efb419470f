/*
 * Walks the user through inviting a colleague step by step, then opens the page of the invitation
 * that the server created. One TanStack form holds the values across the steps, while the stepper
 * holds the position and the wizard combines both with the list of steps the user may see. The
 * role comes first because the later steps depend on it: changing it clears the chosen permissions
 * and adjusts the honorific. A successful submission closes the layer before it navigates, and a
 * failed one leaves the layer open with its values and an error in the footer. If no role can be
 * assigned, a refusal replaces both the steps and the footer.
 */
import { useStore } from '@tanstack/react-form';
import { useRouter } from 'expo-router';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { useEffect, useRef, useState } from 'react';
import { Platform, View } from 'react-native';
import { FieldMessage } from '#/components/Field';
import { touchedError } from '#/components/forms/appForm/FieldShell';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { markFieldInvalid, useAppForm } from '#/components/forms/appForm/useAppForm';
import { type FormWizardStep, useFormWizard, useWizardEnterKey } from '#/components/forms/appForm/useFormWizard';
import { useStepper } from '#/components/forms/appForm/useStepper';
import { WizardFooter, WizardStepIndicator } from '#/components/forms/appForm/wizardParts';
import { canLeaveForm } from '#/components/forms/canLeaveForm';
import { ResponsiveLayerScrollView, type TriggerProps } from '#/components/layers/ResponsiveLayer';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { isUnanswered } from '#/library/api/isUnanswered';
import { trpc } from '#/library/api/trpc';
import { createLogger } from '#/library/logging/createLogger';
import { useCanConnectivity } from '#/library/permissions/connectivityChecker';
import { NO_CONNECTION } from '#/library/session/getAuthErrorMessage';
import { useTracking } from '#/library/tracking/useTracking';
import { forReader } from '#/library/user/gendered';
import { useOrganization } from '#/library/user/organizationContext';
import { useReaderGender } from '#/library/user/useReaderGender';
import { RefusalState } from '#/screens/clinicSettings/team/refusals/RefusalState';
import { translateInviteMutationError } from '#/screens/clinicSettings/team/refusals/translateInviteMutationError';
import { samePermissions } from '../edit/invitePermissions';
import {
  CREATE_INVITE_FORM_DEFAULTS,
  type CreateInviteFormValues,
  createInviteFormSchemaFor,
  honorificAfterRoleChange,
  INVITE_FORM_COPY,
  toCreateInviteInput,
} from '../inviteFormModel';
import { InvitePermissionsSection } from './InvitePermissionsSection';
import { ReachStep } from './ReachStep';
import { RolePicker } from './RolePicker';
import { useCanCustomizeInvitePermissions } from './useCanCustomizeInvitePermissions';
import { useInviteRoleOptions } from './useInviteRoleOptions';

const logger = createLogger('CreateInviteWizard');

/**
 * Each field is listed under the step that shows it, so a field moved to another step must move
 * here too. The ids are also compared in the JSX below and passed to `goTo`, so renaming one means
 * changing those places.
 */
const STEPS: readonly FormWizardStep<CreateInviteFormValues>[] = [
  { id: 'role', title: 'الدور', fields: ['role'] },
  { id: 'permissions', title: 'الصلاحيات', fields: ['permissionFormValues'] },
  {
    id: 'reach',
    title: 'طريقة الدعوة',
    fields: ['name', 'honorific', 'mode', 'hasEmail', 'hasPhone', 'email', 'phone'],
  },
];

/**
 * Keeps the order of the remaining steps: 'role', then 'reach'. It is built once at module level,
 * so the array is the same one on each render.
 */
const STEPS_WITHOUT_PERMISSIONS = STEPS.filter(({ id }) => id !== 'permissions');

const SECOND_ENTER_MS = 1000;

/**
 * Drops a second Enter: the focus is on the button of the team's page again, which would open the next invitation behind
 * the page of this one. Phones have no such focus. Returns what ends it before its time.
 */
const dropSecondEnter = (): (() => void) => {
  // The empty function lets the caller store and call the result without checking the platform.
  if (Platform.OS !== 'web') return () => {};
  const drop = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    // Preventing the default keeps the browser from pressing the focused button, and stopping
    // propagation keeps the key from handlers further down.
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  // The capture phase on `window` comes before the handlers of the elements inside the page. The
  // removal below must pass the same `true`, or the listener would stay.
  window.addEventListener('keydown', drop, true);
  const end = () => window.removeEventListener('keydown', drop, true);
  // The timer isn't cancelled when `end` is called early, which does no harm: removing a listener
  // that is already gone has no effect.
  setTimeout(end, SECOND_ENTER_MS);
  return end;
};

type Props = {
  isOpen: boolean;
  onOpen: () => void;
  onClose: () => void;
  /** Renders the button that opens the wizard. */
  trigger?: (props: TriggerProps) => React.ReactNode;
};

/** Invites a colleague: their role, its permissions, and how the invitation reaches them. */
export function CreateInviteWizard({ isOpen, onOpen, onClose, trigger }: Props) {
  const { organizationId } = useOrganization();
  const { options, noRoleAssignable } = useInviteRoleOptions(organizationId);
  const canCustomize = useCanCustomizeInvitePermissions();
  // The choice follows the current permissions, so the permissions step can disappear while the
  // wizard is open.
  const steps = canCustomize ? STEPS : STEPS_WITHOUT_PERMISSIONS;
  const readerGender = useReaderGender();
  const { trackEvent } = useTracking();
  const router = useRouter();
  const isOnline = useCanConnectivity({ requires: 'online' });
  const [error, setError] = useState<string>();
  // Gets the full list, not `steps`, so its ids stay the same when the permissions step is hidden.
  // `close` can go to 'role' in either case, since both lists contain it.
  const stepper = useStepper(STEPS);
  // A ref rather than state, since nothing drawn depends on it. It starts with an empty function
  // so that the cleanup below can call it even if no invitation was created.
  const endDropping = useRef(() => {});
  // Reads the ref at unmount, not at mount, and so calls the latest function stored there. Without
  // this the listener could outlive the wizard until its timer runs out.
  useEffect(() => () => endDropping.current(), []);

  const form = useAppForm({
    defaultValues: CREATE_INVITE_FORM_DEFAULTS,
    validators: { onSubmit: createInviteFormSchemaFor(readerGender) },
    onSubmit: async ({ value }) => {
      // Removes the message of an earlier attempt, so that it isn't shown while this one is
      // running.
      setError(undefined);
      try {
        // The user may have lost the permission to choose them since that step.
        const permissionFormValues = canCustomize ? value.permissionFormValues : undefined;
        // The spread is followed by `permissionFormValues`, which therefore replaces the form's
        // own value, even with undefined.
        const input = toCreateInviteInput({ ...value, permissionFormValues }, organizationId);
        const { id } = await trpc.invite.create.mutate(input);
        trackEvent('team:invite_created', { inviteId: id, role: value.role });
        // Starts before `close`, so that the listener is already in place when the focus returns
        // to the button of the team's page.
        endDropping.current = dropSecondEnter();
        close();
        router.push({ pathname: '/settings/team/invites/[inviteId]', params: { inviteId: id } });
      } catch (failure) {
        logger.error('Failed to create invite', failure);
        const { message, field } = translateInviteMutationError(failure, 'create', readerGender);
        // A request without an answer gets the message about the connection instead of the
        // translated one. The field below, if there is one, still gets the translated message.
        setError(isUnanswered(failure) ? NO_CONNECTION : message);
        if (field) markFieldInvalid(form, field, message);
      }
    },
  });
  // Subscribes to the values, so the wizard renders again when they change. Reading `form.state`
  // during rendering would not do that.
  const values = useStore(form.store, (state) => state.values);
  const wizard = useFormWizard({ form: form as never, stepper, steps, values });

  const { role, name, honorific, mode, hasEmail, hasPhone, email, phone, permissionFormValues } = values;
  // The effect needs a value that is compared by content, and a string is: changing the name from
  // "" to "هالة" gives a different string, while a new array with equal contents gives the same
  // one. The permissions aren't part of it, so editing them alone leaves the error in place until
  // `moveOn` or a new submission clears it.
  const judged = JSON.stringify([role, name, honorific, mode, hasEmail, hasPhone, email, phone]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: an error no longer applies once the values have changed
  useEffect(() => setError(undefined), [judged]);

  // Leaves without asking, so a caller that could lose the user's input must await `canLeave`
  // first. The form and the stepper are reset by hand because the wizard itself can stay mounted
  // while its layer is closed; otherwise the next opening would show the old values at the old
  // step.
  const close = () => {
    form.reset();
    void stepper.goTo('role');
    setError(undefined);
    onClose();
  };
  const canLeave = () => {
    // Compares with the role's permissions instead of checking whether there are values, because
    // the permissions section reports what its form holds, not just what the user edited.
    const isCustomized = !samePermissions(role ? [role] : [], permissionFormValues, null);
    // A chosen role or a ticked checkbox doesn't count as input on its own. With only a role
    // chosen and its permissions unchanged, `isDirty` is false; one letter in the name makes it
    // true.
    const isDirty = Boolean(name || email || phone) || isCustomized;
    return canLeaveForm({ isSubmitting: form.state.isSubmitting, isDirty });
  };
  // Clears the error first, since it belongs to the attempt before this move.
  const moveOn = () => {
    setError(undefined);
    return wizard.next();
  };
  // Replaces the wizard's own `next`, so that Enter clears the error just as the footer's button
  // does.
  const onEnter = useWizardEnterKey(form, { ...wizard, next: moveOn });

  return (
    <TanStackFormLayer
      form={form}
      title="إضافة عضو جديد"
      size="lg"
      isOpen={isOpen}
      onOpen={onOpen}
      onClose={close}
      canClose={canLeave}
      onSubmit={onEnter}
      trigger={trigger}
      useScrollView={false}
      testID="create-invite-wizard"
      // A fixed height, so that the layer doesn't change its size between steps.
      className={noRoleAssignable ? undefined : 'h-[92%] md:h-[720px]'}
      footer={
        noRoleAssignable ? undefined : (
          <View className="flex-1 gap-2">
            {wizard.isLast && !isOnline && (
              <NoticeBox tone="warning" icon={WifiOff} role="status" testID="invite-needs-network">
                يلزم الاتصال بالإنترنت لإنشاء الدعوة. يبقى ما أدخلته هنا حتى يعود الاتصال.
              </NoticeBox>
            )}
            <WizardFooter
              isFirst={wizard.isFirst}
              isLast={wizard.isLast}
              onNext={moveOn}
              onBack={wizard.back}
              onCancel={async () => {
                // The layer checks `canLeave` through `canClose`, but this button calls `close`
                // directly and so has to ask by itself.
                if (await canLeave()) close();
              }}
              submitLabel="إنشاء الدعوة"
              error={error}
            />
          </View>
        )
      }
    >
      {noRoleAssignable ? (
        <View className="px-4">
          <RefusalState
            title="لا يمكنك دعوة أعضاء جدد"
            subtitle={forReader(INVITE_FORM_COPY.noRoleAssignableSubtitle, readerGender)}
            onClose={close}
            testID="invite-no-role-assignable"
            closeTestID="wizard-dead-end-close"
          />
        </View>
      ) : (
        <>
          <View className="px-4">
            <WizardStepIndicator steps={wizard.visibleSteps} position={wizard.position} onGoTo={wizard.goTo} />
          </View>
          <ResponsiveLayerScrollView key={wizard.currentStep?.id} contentContainerClassName="gap-3 p-4">
            {wizard.currentStep?.id === 'role' && (
              <form.AppField
                name="role"
                listeners={{
                  // Permissions chosen for the previous role must not be sent with the new one.
                  // The honorific is worked out from the current one and the new role, which is
                  // why it is read from `form.state` at the time of the change.
                  onChange: ({ value }) => {
                    form.setFieldValue('honorific', honorificAfterRoleChange(form.state.values.honorific, value));
                    form.setFieldValue('permissionFormValues', undefined);
                  },
                }}
              >
                {(field) => (
                  <>
                    <Text className="font-semibold">دور المستخدم</Text>
                    {/* Above the roles: below them it would be out of sight on small screens. */}
                    {!role && <FieldMessage error={touchedError(field.state.meta)} className="-mt-2 mb-0 min-h-0" />}
                    <RolePicker
                      value={field.state.value}
                      onChange={field.handleChange}
                      onBlur={field.handleBlur}
                      options={options}
                    />
                  </>
                )}
              </form.AppField>
            )}
            {wizard.currentStep?.id === 'permissions' && (
              <>
                <Text className="text-typography-500">
                  {forReader(INVITE_FORM_COPY.reviewPermissions, readerGender)}
                </Text>
                <Text className="font-semibold" testID="invite-permissions-editable-later">
                  يمكنك تعديل هذه الصلاحيات في أي وقت لاحق.
                </Text>
                <View className="-mx-4">
                  <InvitePermissionsSection
                    role={role}
                    organizationId={organizationId}
                    onChange={(chosen) => form.setFieldValue('permissionFormValues', chosen)}
                  />
                </View>
              </>
            )}
            {wizard.currentStep?.id === 'reach' && <ReachStep form={form} readerGender={readerGender} />}
          </ResponsiveLayerScrollView>
        </>
      )}
    </TanStackFormLayer>
  );
}
