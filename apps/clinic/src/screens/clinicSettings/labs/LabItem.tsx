import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { ArchiveIcon } from '#/components/icons';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { LabRow } from '#/records/labs/lab/createBuildLabsQuery';

type Props = { lab: LabRow; searchTerm: string; variant: 'odd' | 'even'; onActivate: () => void };

export function LabItem({ lab: { id, name, phone_numbers, email, archived_at }, searchTerm, ...row }: Props) {
  const phone = parseJsonArray(phone_numbers).find((number) => number.trim());
  return (
    <ListDetailItem
      {...row}
      testID={`lab-${id}`}
      href={`/settings/labs/${id}`}
      push
      navigates
      wrapMainWithText={false}
      main={
        <View className="flex-row flex-wrap items-center gap-x-2">
          <SearchHighlightedText
            text={name || '(بدون اسم)'}
            searchTerm={searchTerm}
            textComponent={SensitiveText}
            className="font-semibold"
          />
          {archived_at && <ArchivedLabBadge />}
        </View>
      }
      sub={
        (phone || email) && (
          <HStackWithDividers dot="·">
            {phone && <PhoneNumber value={phone} className="font-num text-typography-500 text-xs" />}
            {email && <SensitiveText className="text-typography-500 text-xs">{email}</SensitiveText>}
          </HStackWithDividers>
        )
      }
    />
  );
}

export const ArchivedLabBadge = () => (
  <Badge tone="neutral" size="xs" icon={ArchiveIcon}>
    مؤرشف
  </Badge>
);
