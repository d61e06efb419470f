/*
 * Draws one row of the patient list: the full name with the matches of the search marked, the
 * `org_local_id` beside it and the phone number below, the last two left out when null or empty. A
 * marked name is built from `highlights` only if that has a `first_name` entry; otherwise
 * `SearchHighlightedText` gets just the plain name and the term. The phone number stands between
 * U+2066 and U+2069, which keep its plus sign and digits in left-to-right order within
 * right-to-left text.
 */
import ContactRound from 'lucide-react-native/icons/contact-round';
import { memo } from 'react';
import { View } from 'react-native';
import { SearchHighlightedText } from '../../components/HighlightedText';
import { Icon } from '../../components/Icon';
import { ListDetailItem } from '../../components/lists/ListDetailItem';
import { Text } from '../../components/Text';
import { getFullName } from '../../utils/getFullName';

export type PatientRow = {
  id: string;
  first_name: string | null;
  last_name: string | null;
  org_local_id: string | null;
  phone: string | null;
};

type Props = {
  patient: PatientRow;
  searchTerm: string;
  /** The searched columns with the matches in them marked. */
  highlights?: Readonly<Record<string, string>>;
  isOdd: boolean;
};

/**
 * `memo` skips the redraw while all four props are shallowly equal, so a patient must be replaced,
 * not changed in place, for its row to show the change.
 */
export const PatientListItem = memo(({ patient, searchTerm, highlights, isOdd }: Props) => (
  <ListDetailItem
    variant={isOdd ? 'odd' : 'even'}
    wrapMainWithText={false}
    main={
      <View className="flex-row items-center gap-2">
        <SearchHighlightedText
          text={getFullName(patient)}
          preHighlighted={highlights?.first_name === undefined ? undefined : getFullName(highlights)}
          searchTerm={searchTerm}
          numberOfLines={1}
          className="shrink font-medium"
        />
        {patient.org_local_id ? (
          <View className="flex-row items-center gap-1">
            <Icon as={ContactRound} className="size-3.5 text-typography-500" />
            <Text className="font-num text-typography-500 text-xs">{patient.org_local_id}</Text>
          </View>
        ) : null}
      </View>
    }
    sub={patient.phone ? `\u2066${patient.phone}\u2069` : null}
    subClassName="font-num"
  />
));
