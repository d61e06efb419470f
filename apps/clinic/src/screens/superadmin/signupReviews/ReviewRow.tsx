import { isolate } from '@quorvelane/domain/arabic';
import type { SignupReviewRow } from '@quorvelane/superadmin-db/signUpReviews';
import { View } from 'react-native';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Text } from '#/components/Text';
import { BandBadge } from './BandBadge';
import { accountName } from './reviewTexts';

type Props = { row: SignupReviewRow; variant: 'odd' | 'even'; onSelect: (row: SignupReviewRow) => void };

/** A new account, and the main thing that speaks against it. */
export const ReviewRow = ({ row, variant, onSelect }: Props) => (
  <ListDetailItem
    testID={`signup-review-row-${row.userId}`}
    variant={variant}
    media={
      // The fixed width aligns the names of all rows, whatever their bands are.
      <View className="min-w-23 items-stretch">
        <BandBadge band={row.band} />
      </View>
    }
    main={isolate(accountName(row, 'حساب بلا بريد'))}
    sub={
      // Not cut: half a number would be another one.
      <Text className="text-typography-500 text-xs">{row.headline ?? 'لا توجد أدلّة مسجّلة'}</Text>
    }
    onPress={() => onSelect(row)}
    navigates
  />
);
