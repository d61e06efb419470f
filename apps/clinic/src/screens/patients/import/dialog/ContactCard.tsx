/*
 * Draws one contact of the import list: a heading with the name, then those details that have a
 * value. With an index the heading is a checkbox bound to that entry of the surrounding form's
 * ticks; without one it is a plain row with a warning. The contact's texts are shortened and its
 * lists capped on their way to the screen, so the size of a card doesn't depend on the size of the
 * contact.
 */
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import type { ReactNode } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import type { Duplicate, ImportedContact } from '../ImportedContact';
import { formatDateOfBirth } from './formatDateOfBirth';
import { getContactName } from './getContactName';
import { TICKS } from './ticks';

type Props = {
  contact: ImportedContact;
  searchTerm: string;
  /**
   * Adds a warning below the name but leaves the checkbox usable, so the user can still import the
   * contact.
   */
  duplicate?: Duplicate;
  /** The contact's index among the ticks; absent for one that can't be imported, whose card says why. */
  index?: number;
};

/** All that was read of one contact. */
export function ContactCard({ contact, searchTerm, duplicate, index }: Props) {
  // Absent lists become empty ones, so that they can be mapped below without a check.
  const { tel = [], email = [], adr = [], note, orgLocalId, dateOfBirth } = contact.data;
  // A date that doesn't exist, such as 1990-02-31, gives no text here, and its line is then left
  // out.
  const birthday = formatDateOfBirth(useLocale(), dateOfBirth);
  // Cut before it is used, since it is also searched for highlights and read out as the checkbox's
  // label. The fallback covers an empty name.
  const name = cut(getContactName(contact)) || 'بدون اسم';
  // Built once and handed to whichever heading applies, so a name looks the same with and without
  // a checkbox.
  const title = (
    <SearchHighlightedText
      textComponent={SensitiveText}
      text={name}
      searchTerm={searchTerm}
      numberOfLines={1}
      className="min-w-0 shrink font-semibold"
    />
  );
  return (
    <View className="w-full gap-1 rounded-lg border border-outline-200 px-3 pb-3">
      {index === undefined ? <Missing contact={contact}>{title}</Missing> : <Tick {...{ name, index }}>{title}</Tick>}
      {duplicate && <Reason duplicate={duplicate} />}
      <Detail label="رقم الملف: " text={orgLocalId?.trim()} lines={1} />
      <Detail label="تاريخ الميلاد: " text={birthday} lines={1} />
      <Several texts={tel}>
        {(phone) => <PhoneNumber key={phone} value={phone} numberOfLines={1} className={LOOK} />}
      </Several>
      <Several texts={email}>
        {(address) => <Detail key={address} text={address} lines={1} className="font-medium" />}
      </Several>
      <Several texts={adr}>{(address) => <Detail key={address} text={address} lines={3} />}</Several>
      <Detail label="ملاحظات: " text={note?.trim()} lines={5} />
    </View>
  );
}

/**
 * Used by the component above, but only when a card is drawn, after the whole module has been
 * evaluated.
 */
const LOOK = 'text-sm text-typography-700';

// Files hold anything, and one card must not keep the whole list from being drawn.
const MOST_CHARACTERS = 1000;
/**
 * Counted after duplicates are removed: of 10,000 different numbers 20 are drawn, and one line
 * stands for the other 9980.
 */
const MOST_TEXTS = 20;

/**
 * Shorter texts come back unchanged.
 */
const cut = (text: string) => text.slice(0, MOST_CHARACTERS);

/**
 * Calls children once for each distinct text, which is why the callers can use the text as the
 * key.
 */
function Several({ texts, children }: { texts: readonly string[]; children: (text: string) => ReactNode }) {
  const { numberFormatter } = useLocale();
  // Cutting comes before removing duplicates: two texts that differ only after the limit would
  // otherwise become equal keys.
  const all = [...new Set(texts.map(cut))].filter(Boolean);
  return (
    <>
      {all.slice(0, MOST_TEXTS).map(children)}
      {all.length > MOST_TEXTS && (
        <Text className={LOOK}>{`و${numberFormatter.format(all.length - MOST_TEXTS)} غيرها`}</Text>
      )}
    </>
  );
}

/**
 * With a null, undefined or empty text nothing is drawn, not even the label.
 */
type DetailProps = { label?: string; text: string | null | undefined; lines: number; className?: string };

/**
 * The label stays outside SensitiveText, so only the value is treated as sensitive.
 */
const Detail = ({ label, text, lines, className }: DetailProps) =>
  text ? (
    <Text numberOfLines={lines} className={mergeClasses(LOOK, className)}>
      {label}
      <SensitiveText className={mergeClasses(LOOK, className)}>{cut(text)}</SensitiveText>
    </Text>
  ) : null;

/**
 * A component of its own because its hooks need the form and an index, which a contact that can't
 * be imported doesn't have.
 */
function Tick({ name, index, children }: { name: string; index: number; children: ReactNode }) {
  const form = useForm();
  // The index must be the contact's place among all ticks, not its row in a filtered list, or the
  // box would tick somebody else.
  const field = `${TICKS}[${index}]`;
  return (
    <Checkbox
      label={`اختيار ${name}`}
      isChecked={useFormValue<boolean>(field) === true}
      isDisabled={useIsSubmitting()}
      onChange={(isTicked) => form.change(field, isTicked)}
      // The focus ring lies inside, since the list clips what exceeds a card.
      className="-mx-2 px-2 web:focus-visible:-outline-offset-2"
    >
      {children}
    </Checkbox>
  );
}

const sayWhy = (duplicate: Duplicate) => {
  // A repeated contact has no name to show, so its text is complete; the other two end with a
  // colon because the name follows.
  if (duplicate.kind === 'repeated') return 'تكرّر في القائمة نفسها';
  if (duplicate.kind === 'fileNumber') return 'رقم الملف نفسه لدى: ';
  // What remains is an existing patient, archived or not.
  return duplicate.isArchived ? 'موجود في الأرشيف: ' : 'موجود سابقًا: ';
};

/** Says why a contact is probably no new patient, and who is there. */
const Reason = ({ duplicate }: { duplicate: Duplicate }) => (
  <View className="flex-row items-center gap-1">
    <Icon as={TriangleAlert} className="size-3.5 text-warning-700" />
    <Text className="shrink text-warning-700 text-xs">
      {sayWhy(duplicate)}
      {duplicate.kind !== 'repeated' && (
        <SensitiveText className="text-warning-700 text-xs">{cut(duplicate.name)}</SensitiveText>
      )}
    </Text>
  </View>
);

/** Says why a contact can't be imported. There are no other reasons. */
const sayWhatIsMissing = ({ data: { firstName, tel = [] } }: ImportedContact) => {
  // Somebody with a first name is only here for want of a number. Without one, the numbers decide
  // between the other two texts.
  if (firstName) return 'رقم الهاتف مفقود';
  return tel.length > 0 ? 'الاسم الأول مفقود' : 'الاسم الأول ورقم الهاتف مفقودان';
};

/**
 * The reason keeps its width and a long name gives way, so the warning stays readable.
 */
const Missing = ({ contact, children }: { contact: ImportedContact; children: ReactNode }) => (
  <View className="min-h-11 flex-row items-center justify-between gap-3">
    {children}
    <View className="min-w-0 shrink-0 flex-row items-center gap-1">
      <Icon as={TriangleAlert} className="size-3.5 text-warning-700" />
      <Text className="text-warning-700 text-xs">{sayWhatIsMissing(contact)}</Text>
    </View>
  </View>
);
