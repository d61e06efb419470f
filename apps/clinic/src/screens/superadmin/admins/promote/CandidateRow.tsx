/*
 * Renders one search hit as a pressable list item: the display name with the search term in bold
 * and, where it adds something, the email below it. The row keeps no state and hands the whole
 * candidate back through `onSelect`.
 */
import type { AdminCandidate } from '@quorvelane/superadmin-db/answers';
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { MailIcon } from '#/components/icons';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { adminDisplayName } from '../adminDisplayName';

type Props = {
  candidate: AdminCandidate;
  searchTerm: string;
  variant: 'odd' | 'even';
  onSelect: (candidate: AdminCandidate) => void;
};

/** Somebody who could become an operator. */
export function CandidateRow({ candidate, searchTerm, variant, onSelect }: Props) {
  const { userId, email } = candidate;
  const name = adminDisplayName(candidate);
  // The second line appears only for an email that is present and differs from the name. If the
  // name shown is already the email, the row would otherwise repeat it.
  return (
    <ListDetailItem
      testID={`admin-candidate-${userId}`}
      variant={variant}
      wrapMainWithText={false}
      main={<SearchHighlightedText text={name} searchTerm={searchTerm} mode="bold" textComponent={SensitiveText} />}
      sub={
        email &&
        email !== name && (
          <View className="flex-row items-center gap-1">
            <Icon as={MailIcon} className="size-3.5 text-typography-500" />
            <SensitiveText className="shrink text-typography-500 text-xs">{email}</SensitiveText>
          </View>
        )
      }
      onPress={() => onSelect(candidate)}
    />
  );
}
