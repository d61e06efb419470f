/*
 * Shows the shared contact and, below it, what the search by telephone number has given. While
 * `matches` is undefined a spinner stands there. Found patients lead to a choice between a new
 * record and a merge, and an empty result leads to a notice that depends on the right to add. The
 * choice isn't kept here: `action` comes from the parent and goes back through `onChoose`. The
 * rights disable options and explain why, while the save button gets its own state elsewhere.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import GitMerge from 'lucide-react-native/icons/git-merge';
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import UserRound from 'lucide-react-native/icons/user-round';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { NoticeBox } from '#/components/NoticeBox';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { RadioGroup } from '#/components/RadioGroup';
import { Spinner } from '#/components/Spinner';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { getFullName } from '#/utils/getFullName';
import type { SharedContact } from '../import/contactFiles/parseVCardString';
import type { MatchingPatient } from './findMatchingPatients';
import { IMPORT_NEW, mergeWith } from './submitContactImport';

/**
 * Has no full stop, because it serves as an option's description as it stands; the notice about
 * missing matches adds one.
 */
const MAY_NOT_ADD = 'ليس لديك صلاحية لإضافة المرضى';
const MAY_NOT_EDIT = 'ليس لديك صلاحية لتعديل بيانات المرضى';
const NO_MATCH = 'لم نجد أي مريض مسجّل بنفس رقم الهاتف.';
/**
 * How many of a patient's numbers are written out before the rest is only counted.
 */
const SHOWN_NUMBERS = 2;

/**
 * Two independent rights: a new record needs `mayAdd`, a merge needs `mayEdit`, and a user may
 * have one without the other.
 */
type Rights = { mayAdd: boolean; mayEdit: boolean };
/**
 * `action` must be `IMPORT_NEW` or a result of `mergeWith`, since the options' values are built
 * from these and the selected one is found by that value.
 */
type ChoiceProps = Rights & {
  matches: readonly MatchingPatient[];
  action: string;
  onChoose: (action: string) => void;
};
type Props = Omit<ChoiceProps, 'matches'> & {
  contact: SharedContact;
  /** Undefined until they are known. */
  matches: readonly MatchingPatient[] | undefined;
};

/**
 * Undefined and empty are different answers: undefined means that the search isn't finished, so it
 * has to be tested before the length. `mayAdd` is taken out of the rest because the notices need
 * it too, and is handed on to `Choice` explicitly.
 */
export function ImportDialogContent({ contact, matches, mayAdd, ...choice }: Props) {
  return (
    <View className="gap-4">
      <ContactCard contact={contact} />
      {matches === undefined ? (
        <Spinner label="جارٍ البحث عن مرضى بنفس رقم الهاتف" />
      ) : matches.length > 0 ? (
        <Choice matches={matches} mayAdd={mayAdd} {...choice} />
      ) : mayAdd ? (
        <NoticeBox tone="info" icon={Info}>{`${NO_MATCH} سيتم إنشاء سجل مريض جديد.`}</NoticeBox>
      ) : (
        <NoticeBox tone="warning" icon={TriangleAlert}>{`${NO_MATCH} ${MAY_NOT_ADD}.`}</NoticeBox>
      )}
    </View>
  );
}

/**
 * The sets drop repeated entries because the values are also the React keys, which must be unique
 * among siblings. They compare the exact text, so "0944 123 456" and "0944123456" would both be
 * shown.
 */
function ContactCard({ contact }: { contact: SharedContact }) {
  const { firstName, lastName, phoneNumbers, emails, addresses } = contact;
  // `getFullName` reads column names, so the contact's fields are renamed for it. An empty name
  // gives way to a general label below.
  const name = getFullName({ first_name: firstName, last_name: lastName });
  const detail = 'text-sm text-typography-700';
  return (
    <View className="gap-1 rounded-md bg-background-100 p-3">
      <View className="flex-row items-center gap-2">
        <Icon as={UserRound} className="size-5 text-typography-600" />
        <SensitiveText className="shrink font-semibold">{name || 'جهة الاتصال'}</SensitiveText>
      </View>
      <View className="gap-1 ps-7">
        {[...new Set(phoneNumbers)].map((number) => (
          <PhoneNumber key={number} value={number} className={detail} />
        ))}
        {[...new Set(emails)].map((email) => (
          <SensitiveText key={email} className={detail}>
            {email}
          </SensitiveText>
        ))}
        {[...new Set(addresses)].map((address) => (
          <SensitiveText key={address} numberOfLines={2} className={detail}>
            {address}
          </SensitiveText>
        ))}
      </View>
    </View>
  );
}

/**
 * The new record comes first, then the matches in the order they arrive, which puts a namesake at
 * the top of the merges. Options without the needed right stay visible but disabled, so that the
 * user learns what exists and why it can't be chosen. The merge heading hangs on the match with
 * index 0, and so appears once.
 */
function Choice({ matches, action, onChoose, mayAdd, mayEdit }: ChoiceProps) {
  const { numberFormatter } = useLocale();
  return (
    <View className="gap-2">
      <NoticeBox tone="warning" icon={TriangleAlert}>
        <Text className="text-sm text-warning-800">
          {'عثرنا على '}
          <Text className="font-semibold text-sm text-warning-800">
            {matches.length === 1 ? 'مريض واحد مطابق' : `${numberFormatter.format(matches.length)} مرضى مطابقين`}
          </Text>
          {' بنفس رقم الهاتف'}
        </Text>
      </NoticeBox>
      <RadioGroup
        label="استيراد جهة اتصال"
        value={action}
        onChange={onChoose}
        testID="contact-import-choice"
        options={[
          {
            value: IMPORT_NEW,
            label: 'استيراد كمريض جديد',
            content: <Text className="font-semibold text-sm">استيراد كمريض جديد</Text>,
            description: mayAdd ? 'إنشاء سجل مريض جديد بهذه البيانات' : MAY_NOT_ADD,
            isDisabled: !mayAdd,
          },
          ...matches.map((patient, index) => ({
            value: mergeWith(patient.id),
            label: `دمج مع ${getFullName(patient)}`,
            content: <Match patient={patient} />,
            heading: index === 0 && <MergeHeading mayEdit={mayEdit} />,
            isDisabled: !mayEdit,
          })),
        ]}
      />
    </View>
  );
}

/**
 * The missing right to edit concerns every merge alike, so it is explained once here and not under
 * each patient.
 */
const MergeHeading = ({ mayEdit }: Pick<Rights, 'mayEdit'>) => (
  <View className="mt-2 gap-1 border-outline-200 border-t pt-3 pb-1">
    <View className="flex-row items-center gap-2">
      <Icon as={GitMerge} className="size-4 text-typography-600" />
      <Text className="text-sm text-typography-700">أو دمج مع مريض موجود:</Text>
    </View>
    {!mayEdit && <Text className="text-typography-500 text-xs">{MAY_NOT_EDIT}</Text>}
  </View>
);

function Match({ patient }: { patient: MatchingPatient }) {
  const { numberFormatter } = useLocale();
  const { phone_numbers } = patient;
  // Zero or negative for a patient with at most two numbers, hence the test for `more > 0`. With
  // five numbers, two are shown and 5 - 2 = 3 gives "+3".
  const more = phone_numbers.length - SHOWN_NUMBERS;
  return (
    <View className="py-1">
      <SensitiveText className="font-semibold text-sm">{getFullName(patient)}</SensitiveText>
      <View className="flex-row flex-wrap gap-x-3">
        {phone_numbers.slice(0, SHOWN_NUMBERS).map((number) => (
          <PhoneNumber key={number} value={number} className="text-typography-500 text-xs" />
        ))}
        {more > 0 && (
          <Text className="text-typography-500 text-xs">{isolateLtr(`+${numberFormatter.format(more)}`)}</Text>
        )}
      </View>
    </View>
  );
}
