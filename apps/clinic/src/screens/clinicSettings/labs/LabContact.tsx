/*
 * Lays out the contact details of a lab as a wrapping row, shown above its services. Phone numbers
 * come first, then email, address and notes, and a detail without content takes no space. With
 * nothing to show, the component renders nothing at all, so no padded gap is left above the list.
 */
import MapPin from 'lucide-react-native/icons/map-pin';
import NotebookPen from 'lucide-react-native/icons/notebook-pen';
import { View } from 'react-native';
import { ArchivedBadge } from '#/components/ArchivedBadge';
import { DetailItem } from '#/components/DetailItem';
import { MailIcon } from '#/components/icons';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { phoneIconByType } from '#/components/phone/phoneIconByType';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useIsMobile } from '#/components/viewport';

type Props = {
  lab: {
    phone_numbers: readonly string[];
    email: string | null;
    address: string | null;
    notes: string | null;
    archived_at: string | null;
  };
};

/** The contact details of a lab, and the clinic's notes about it. */
export function LabContact({ lab: { phone_numbers, email, address, notes, archived_at } }: Props) {
  // On phones the badge stands here, since the lab's name needs the width of the header.
  const hasBadge = useIsMobile() && Boolean(archived_at);
  // Blank entries are dropped here, so that they neither get an item of their own nor count in the
  // emptiness check below: `['', '0911']` gives one phone.
  const phones = phone_numbers.filter((phone) => phone.trim());
  const facts = [
    { label: 'البريد الإلكتروني', icon: MailIcon, text: email },
    { label: 'العنوان', icon: MapPin, text: address },
    { label: 'ملاحظات', icon: NotebookPen, text: notes },
  ].filter(({ text }) => text);
  // The badge alone is reason enough to render: an archived lab without any details still shows it
  // on a phone, while on a wide screen the same lab gives null here.
  if (!hasBadge && phones.length + facts.length === 0) return null;
  return (
    <View className="flex-row flex-wrap items-start gap-x-5 gap-y-2 px-4 pt-1 pb-4">
      {hasBadge && <ArchivedBadge />}
      {phones.map((phone) => (
        <DetailItem key={phone} icon={phoneIconByType(phone)} label="الهاتف">
          <PhoneNumber value={phone} className="font-num" />
        </DetailItem>
      ))}
      {facts.map(({ label, icon, text }) => (
        <DetailItem key={label} icon={icon} label={label} textComponent={SensitiveText}>
          {text}
        </DetailItem>
      ))}
    </View>
  );
}
