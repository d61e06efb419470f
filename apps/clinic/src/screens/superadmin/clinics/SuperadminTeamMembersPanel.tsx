/*
 * Shows the members of one clinic, with a switch for each and a footer that saves the changes. The
 * stored state comes from `useClinicMembers`, while `useMemberSwitches` holds the changes that
 * aren't saved yet and the errors, both looked up by `membershipId`. Turning a switch only notes a
 * wish, and the save button sends it. Without the right to update, switches and footer are left
 * out and the list can only be read.
 */
import { mapRole } from '@quorvelane/domain/teamPolicies';
import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import Ban from 'lucide-react-native/icons/ban';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Users from 'lucide-react-native/icons/users';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Avatar } from '#/components/Avatar';
import { Badge } from '#/components/Badge';
import { Button, ButtonText } from '#/components/Button';
import { LoadingState } from '#/components/LoadingState';
import { LayerFooter, ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { NoticeBox } from '#/components/NoticeBox';
import { Switch } from '#/components/Switch';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { useLocale } from '#/library/locale/LocaleProvider';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { mergeClasses } from '#/utils/mergeClasses';
import { useClinicMembers } from './clinicMembers';
import { useMemberName } from './useMemberName';
import { isOwner, useMemberSwitches } from './useMemberSwitches';

const failed = stateIcon(CircleAlert);
const nobody = stateIcon(Users);

/** A clinic's members. Operators with the right can disable them, and enable them again. */
export function SuperadminTeamMembersPanel({ orgId }: { orgId: string }) {
  const canUpdate = usePlatformCan()({ on: 'team_members', action: 'update' });
  const { formatNumber } = useNumberFormat();
  const memberName = useMemberName();
  const { data, isLoading } = useClinicMembers(orgId);
  // `pending` holds the wanted value of `disabled`, which is the opposite of what the switch
  // shows.
  const { pending, errors, isSaving, change, save } = useMemberSwitches(orgId);

  if (isLoading) return <LoadingState />;
  // Tests the data and not the error, so members that were read before stay in sight when a later
  // read fails.
  if (!data) {
    return (
      <View className="p-6">
        <NonIdealState
          variant="compact"
          icon={failed}
          title="تعذّر تحميل أعضاء الفريق"
          subtitle="حدث خطأ أثناء جلب أعضاء هذه العيادة"
        />
      </View>
    );
  }
  // Returns before the footer, since an empty team has nothing to save.
  if (data.data.length === 0) {
    return (
      <View className="p-6">
        <NonIdealState variant="compact" icon={nobody} title="لا يوجد أعضاء في هذه العيادة" />
      </View>
    );
  }
  return (
    <>
      <ResponsiveLayerScrollView contentContainerClassName="pb-4">
        {data.data.map((member, index) => {
          const { membershipId } = member;
          // Undefined means no change, but false is a change: enable again. Hence the test against
          // undefined, and `??` instead of `||` below. For a disabled member with `wanted` false,
          // `!(false ?? true)` turns the switch on, where `||` would leave it off. An owner's
          // switch is locked and shows as on whatever is stored.
          const wanted = pending.get(membershipId);
          return (
            <MemberRow
              key={membershipId}
              member={member}
              variant={index % 2 ? 'odd' : 'even'}
              isChanged={wanted !== undefined}
              error={errors.get(membershipId)}
              control={
                canUpdate && (
                  <Switch
                    label={`${memberName(member)} في هذه العيادة`}
                    isOn={isOwner(member) || !(wanted ?? member.disabled)}
                    isDisabled={isSaving || isOwner(member)}
                    onChange={(isActive) => change(member, isActive)}
                    testID={`sa-member-switch-${membershipId}`}
                  />
                )
              }
            />
          );
        })}
      </ResponsiveLayerScrollView>
      {canUpdate && (
        <LayerFooter>
          <View className="flex-1 flex-row justify-end">
            <Button
              isLoading={isSaving}
              isDisabled={pending.size === 0}
              onPress={save}
              testID="superadmin-team-members-save"
            >
              <ButtonText>
                {pending.size === 0 ? 'حفظ التغييرات' : `حفظ التغييرات (${formatNumber(pending.size)})`}
              </ButtonText>
            </Button>
          </View>
        </LayerFooter>
      )}
    </>
  );
}

type RowProps = {
  member: ClinicMember;
  variant: 'odd' | 'even';
  /**
   * True while a change waits to be saved, also after the server has refused it.
   */
  isChanged: boolean;
  error?: string;
  /**
   * False for operators who may not update; the row then has no switch.
   */
  control: ReactNode;
};

/**
 * The struck-out name and its badge follow the stored `disabled`, not the switch. Until a change
 * is saved and the list read again, the two may differ, and the badge for unsaved changes explains
 * why. Roles for which `mapRole` gives nothing become an empty array, which `flatMap` drops, so
 * they leave no gap in the joined text.
 */
function MemberRow({ member, variant, isChanged, error, control }: RowProps) {
  const { listFormatterOf } = useLocale();
  const { membershipId, disabled, roles } = member;
  const name = useMemberName()(member);
  return (
    <View className={mergeClasses(variant === 'odd' && 'bg-background-50')}>
      <ListDetailItem
        testID={`sa-member-${membershipId}`}
        media={<Avatar name={name} />}
        wrapMainWithText={false}
        main={
          <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
            <Text className={mergeClasses('font-semibold', disabled && 'text-typography-500 line-through')}>
              {name}
            </Text>
            {disabled && (
              <Badge tone="neutral" icon={Ban}>
                معطّل
              </Badge>
            )}
            {isChanged && <Badge tone="info">تغيير غير محفوظ</Badge>}
          </View>
        }
        sub={listFormatterOf('conjunction').format(roles.flatMap((role) => mapRole(role) ?? []))}
        actions={control}
      />
      {error && (
        <View className="px-4 pb-3">
          <NoticeBox tone="error" icon={CircleAlert} isOutlined role="alert" testID={`sa-member-error-${membershipId}`}>
            {error}
          </NoticeBox>
        </View>
      )}
    </View>
  );
}
