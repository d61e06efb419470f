/*
 * Opens a form in a layer where the permissions of one team member are edited and saved. The outer
 * component holds the submit handler and the errors of the last refusal; the body waits until the
 * user, the clinic and the permission checker are known, then passes them to the editor with the
 * member's overrides. The editor renders the footer through a function child and gives it the
 * state that decides which buttons can be pressed. On save, only changed values go to the server.
 * A success closes the layer; a refusal travels back down to the editor as a list of errors, and
 * the entries stay.
 */
import type { PermissionChecker, PermissionOverrideRow } from '@quorvelane/domain/permissions';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import type { FormApi } from 'final-form';
import { Suspense, useState } from 'react';
import { View } from 'react-native';
import { ButtonText } from '#/components/Button';
import { canLeaveForm } from '#/components/forms/canLeaveForm';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import type { FocusRef } from '#/components/layers/Modal.types';
import { LayerFooter } from '#/components/layers/ResponsiveLayer';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { isUnanswered } from '#/library/api/isUnanswered';
import { trpc } from '#/library/api/trpc';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useOrganizationPermissionOverrides } from '#/library/permissions/useOrganizationPermissionOverrides';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';
import {
  extractServerValidationErrors,
  NO_CONNECTION_FOR_PERMISSIONS,
  type ServerValidationError,
  translateMutationError,
} from '../refusals/translateMutationError';
import {
  CANCEL_BUTTON,
  CLOSE_BUTTON,
  MemberPermissionsEditor,
  type PermissionsFooterState,
  ResetButton,
  SAVE_BUTTON,
} from './MemberPermissionsEditor';
import { changedValues } from './permissionValues';

type Target = { targetUserId: string; targetRoles: readonly MemberRole[] };
type Props = Target & {
  isOpen: boolean;
  onClose: () => void;
  targetName: string;
  finalFocusRef?: FocusRef;
};

/** The editor sets the initial values. */
const NO_VALUES = {};
/**
 * One shared array, so that clearing an already empty list sets the same state value and needs no
 * render.
 */
const NO_ERRORS: readonly ServerValidationError[] = [];

/** Edits which permissions a member has in addition to their role, and which they lack. */
export const MemberPermissionsFormLayer = (props: Props) => <LayerFor key={props.targetUserId} {...props} />;

/**
 * Its key is the member's id, so another member mounts a new instance: neither refused errors nor
 * entries pass from one member to the next.
 */
function LayerFor({ isOpen, onClose, targetName, finalFocusRef, ...target }: Props) {
  const { organizationId } = useNullableOrganization();
  const [refused, setRefused] = useState(NO_ERRORS);

  // Every way of closing goes through here. The same member keeps the same key, so without the
  // reset a reopened layer could still mark errors from the last attempt.
  const close = () => {
    setRefused(NO_ERRORS);
    onClose();
  };
  // Returning undefined tells final-form that the submission succeeded; an object with FORM_ERROR
  // makes it fail and gives the form its message.
  const save = async (values: FormValues, form: FormApi<FormValues>) => {
    // Nothing is sent and the layer stays open without a clinic. FormLayerBody shows no save
    // button in that case either.
    if (!organizationId) return undefined;
    // Cleared before the request rather than after it, so that old marks are gone while the new
    // attempt is under way.
    setRefused(NO_ERRORS);
    try {
      // The comparison is with the form's present initial values, not with those at opening: a
      // sync can have replaced them in the meantime.
      await trpc.permissions.updateMemberOverrides.mutate({
        organizationId,
        targetUserId: target.targetUserId,
        // Only what was changed here: the rest may have been changed elsewhere, and not be synced yet.
        formValues: changedValues(form.getState().initialValues ?? NO_VALUES, values),
      });
    } catch (error) {
      // A refusal is reported twice: the errors of single permissions go through state to the
      // editor, and the general message goes to FormError in the footer. An error without such a
      // list marks no permission, but still gives the message.
      setRefused(extractServerValidationErrors(error) ?? NO_ERRORS);
      return { [FORM_ERROR]: isUnanswered(error) ? NO_CONNECTION_FOR_PERMISSIONS : translateMutationError(error) };
    }
    // Reached only if the request succeeded, as the catch block returns. A failed save therefore
    // keeps the layer and its entries.
    close();
    return undefined;
  };

  // With keepDirtyOnReinitialize, fields the user has touched keep their values when the editor
  // sets new initial values after a sync, while untouched ones follow the sync.
  return (
    <FormLayer
      size="lg"
      className="md:max-w-[900px]"
      title={`صلاحيات "${targetName}"`}
      isOpen={isOpen}
      onClose={close}
      finalFocusRef={finalFocusRef}
      useScrollView={false}
      wrapperProps={{ initialValues: NO_VALUES, keepDirtyOnReinitialize: true, onSubmit: save }}
      testID="member-permissions-layer"
    >
      <Suspense fallback={<Waiting />}>
        <FormLayerBody {...target} refused={refused} onClose={close} />
      </Suspense>
    </FormLayer>
  );
}

const Waiting = () => <Text className="p-4 text-typography-500">جارٍ التحميل...</Text>;

type BodyProps = Target & { refused: readonly ServerValidationError[]; onClose: () => void };

/**
 * Narrows the three nullable values, so that Editor and everything below it can rely on having
 * them. Until then it shows the same text as the Suspense fallback.
 */
function FormLayerBody(props: BodyProps) {
  const { userId } = useNullableUser();
  const { organizationId } = useNullableOrganization();
  const checker = usePermissionChecker();
  if (!userId || !organizationId || !checker) return <Waiting />;
  return <Editor {...props} actorUserId={userId} actorChecker={checker} organizationId={organizationId} />;
}

/**
 * Shared by all members without overrides, so that the editor gets the same array on every render
 * and not a new empty one.
 */
const NO_OVERRIDES: readonly PermissionOverrideRow[] = [];

type EditorProps = BodyProps & { actorUserId: string; actorChecker: PermissionChecker; organizationId: string };

/**
 * Passes the server's refusals on as extra validation errors. They count in the footer's
 * validationErrors only as far as the editor includes them there.
 */
function Editor({ refused, onClose, ...context }: EditorProps) {
  // Reads the overrides of all members, which the list behind the layer has loaded already.
  const overrides = useOrganizationPermissionOverrides().get(context.targetUserId) ?? NO_OVERRIDES;
  return (
    <MemberPermissionsEditor
      {...context}
      targetOverrides={overrides}
      extraValidationErrors={refused}
      seed="current"
      showResetButton={false}
      bannerCloseHandler={onClose}
    >
      {(state) => <FormFooter {...state} onClose={onClose} />}
    </MemberPermissionsEditor>
  );
}

/**
 * Both footers use this id: their buttons differ in label, but stand for leaving the layer.
 */
const CANCEL_ID = 'permissions-cancel';

type FooterProps = PermissionsFooterState & { onClose: () => void };

/**
 * A read-only editor has no entries to lose, so its button closes at once, without the question
 * that EditableFooter may ask.
 */
const FormFooter = (props: FooterProps) => (
  <>
    <View className="px-4">
      <FormError />
    </View>
    <LayerFooter>
      {props.isReadOnly ? (
        <FormButtons save={<CancelButton label={CLOSE_BUTTON} testID={CANCEL_ID} onPress={props.onClose} />} />
      ) : (
        <EditableFooter {...props} />
      )}
    </LayerFooter>
  </>
);

/**
 * Saving needs three things at once: the form accepts a submission, something was changed, and no
 * validation error is left. Reset depends on the role's defaults instead: a member with saved
 * overrides can be reset although the form is pristine.
 */
function EditableFooter({ isAtRoleDefaults, isPristine, validationErrors, onReset, onClose }: FooterProps) {
  // isDisabled is taken out of the submit props because it is only one of the conditions for the
  // save button.
  const { isDisabled, ...submit } = useSubmitProps();
  const isMobile = useIsMobile();
  return (
    <FormButtons
      save={
        <ProtectedButton
          ability={{ on: 'team_member_permissions', action: 'write' }}
          className="min-w-28"
          testID="permissions-save"
          {...submit}
          isDisabled={isDisabled || isPristine || validationErrors.length > 0}
        >
          <ButtonText>{SAVE_BUTTON}</ButtonText>
        </ProtectedButton>
      }
      beside={
        <CancelButton
          label={CANCEL_BUTTON}
          isDisabled={submit.isLoading}
          testID={CANCEL_ID}
          onPress={async () => {
            // The layer closes only if the answer is yes. The editor's own isPristine is used
            // here, the same value that disables saving.
            if (await canLeaveForm({ isDirty: !isPristine })) onClose();
          }}
        />
      }
    >
      <ResetButton
        isDisabled={isAtRoleDefaults || submit.isLoading === true}
        isIconAlone={isMobile}
        onPress={onReset}
      />
    </FormButtons>
  );
}
