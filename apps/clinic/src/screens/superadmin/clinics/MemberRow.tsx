/*
 * Shows one member of a clinic with their name, their roles and a badge if the membership is
 * disabled. The name comes from a hook that returns a function, and is drawn as sensitive text.
 * Without onOpen the row has neither a press handler nor the mark of leading somewhere, so a
 * missing permission shows as a plain row.
 */
import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import UserRound from 'lucide-react-native/icons/user-round';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { formatRoles } from '../users/memberRoles';
import { useMemberName } from './useMemberName';

type Props = {
  member: ClinicMember;
  /** Absent if the operator may not see accounts. */
  onOpen?: (member: ClinicMember) => void;
  /**
   * Passed on to the list row, and chosen by whoever builds the list.
   */
  variant?: 'odd' | 'even';
};

/** Somebody who works in the clinic. */
export const MemberRow = ({ member, onOpen, variant }: Props) => (
  <ListDetailItem
    variant={variant}
    media={<Icon as={UserRound} className="size-5 text-typography-600" />}
    wrapMainWithText={false}
    main={
      <View className="flex-row items-center gap-2">
        <SensitiveText numberOfLines={1} className="min-w-0 shrink font-medium">
          {useMemberName()(member)}
        </SensitiveText>
        {member.disabled && <Badge tone="neutral">معطّلة</Badge>}
      </View>
    }
    sub={formatRoles(member.roles)}
    navigates={onOpen !== undefined}
    onPress={onOpen && (() => onOpen(member))}
    testID={`clinic-member-${member.userId}`}
  />
);
