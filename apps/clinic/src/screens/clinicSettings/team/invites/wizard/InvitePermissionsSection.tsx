import type { MemberRole, PermissionChecker } from '@quorvelane/domain/permissions';
import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { Form, useFormState } from 'react-final-form';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { lazyContent } from '#/components/lazyPart';
import { Text } from '#/components/Text';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useNullableUser } from '#/library/user/userContext';

const VALUES = 'permissionFormValues';

type EditorProps = {
  actorUserId: string;
  actorChecker: PermissionChecker;
  organizationId: string;
  role: MemberRole;
  seed: 'none' | 'role_defaults';
};

const DraftEditor = lazyContent(async () => {
  const { MemberPermissionsEditor, DRAFT_TARGET_USER_ID } = await import(
    '#/screens/clinicSettings/team/permissions/MemberPermissionsEditor'
  );
  return {
    default: ({ role, ...props }: EditorProps) => (
      <MemberPermissionsEditor
        {...props}
        targetUserId={DRAFT_TARGET_USER_ID}
        targetRoles={[role]}
        targetOverrides={[]}
        pathPrefix={VALUES}
        showResetButton
        bannerCloseHandler={() => {}}
      />
    ),
  };
});

type Values = { [VALUES]?: PermissionFormValues };
type IslandProps = EditorProps & { onChange: (values: PermissionFormValues) => void };

/** The editor needs final-form, but invitations use TanStack Form: its values are passed on by `onChange`. */
function PermissionIsland({ onChange, ...editor }: IslandProps) {
  const values = useFormState<Values>({ subscription: { values: true } }).values[VALUES];
  const reported = useRef<string>(undefined);
  const report = useEffectEvent(onChange);
  useEffect(() => {
    const text = JSON.stringify(values);
    if (!values || text === reported.current) return;
    reported.current = text;
    report(values);
  }, [values]);
  return (
    <ThemedSuspenseAndErrorBoundary
      variant="compact"
      fallbackLoading={<Text className="px-4 text-typography-500">جارٍ التحميل...</Text>}
    >
      <DraftEditor {...editor} />
    </ThemedSuspenseAndErrorBoundary>
  );
}

type Props = {
  role: MemberRole | null | undefined;
  organizationId: string;
  onChange: (values: PermissionFormValues) => void;
  /** The permissions of an existing invitation, if they differ from its role's. */
  initialFormValues?: PermissionFormValues;
};

/** Edits the permissions of an invitation, starting with those of the role. */
export function InvitePermissionsSection({ role, organizationId, onChange, initialFormValues }: Props) {
  const { userId } = useNullableUser();
  const checker = usePermissionChecker();
  const initialValues = useMemo<Values>(
    () => (initialFormValues ? { [VALUES]: initialFormValues } : {}),
    [initialFormValues],
  );
  if (!role || !userId || !checker) return null;
  return (
    <View className="py-2">
      {/* The key resets the form to the permissions of a newly chosen role. */}
      <Form<Values> key={role} initialValues={initialValues} onSubmit={() => {}}>
        {() => (
          <PermissionIsland
            actorUserId={userId}
            // Ignores the lock of a clinic that is due for deletion, since a new member may still save it.
            actorChecker={checker.withoutOrgLock()}
            organizationId={organizationId}
            role={role}
            seed={initialFormValues ? 'none' : 'role_defaults'}
            onChange={onChange}
          />
        )}
      </Form>
    </View>
  );
}
