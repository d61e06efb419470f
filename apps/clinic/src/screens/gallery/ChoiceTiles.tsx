/*
 * Keeps a name, its honorific and an invitation method in local state and passes them to
 * controlled inputs. Nothing is submitted or stored, so the values last as long as the component
 * is mounted.
 */
import Mail from 'lucide-react-native/icons/mail';
import { useState } from 'react';
import { View } from 'react-native';
import { LabelledTextBox } from '#/components/LabelledTextBox';
import { SelectableTile, SelectableTileGroup } from '#/components/SelectableTile';
import { HonorificNameInput } from '#/records/team/HonorificNameInput';
import { DOCTOR_FIRST_HONORIFICS, type HonorificKey } from '#/records/team/honorifics';

/** The field of a name with its honorific, and tiles for a choice whose options need an explanation. */
export function ChoiceTiles() {
  const [name, setName] = useState('هالة قبّاني');
  const [honorific, setHonorific] = useState<HonorificKey>('dr_f');
  // Holds one value for the whole group, so selecting one tile deselects the other.
  const [way, setWay] = useState<'email' | 'code'>('email');
  // The email box exists only while its tile is selected. It gets no value from here, so text
  // typed into it is lost once the other tile is chosen and the box unmounts. The third tile can
  // never become selected: isSelected is fixed to false, its handler does nothing, and it gives a
  // reason for being disabled.
  return (
    <View>
      <HonorificNameInput
        label="الاسم مع اللقب"
        placeholder="مثال: هالة قبّاني"
        name={name}
        onChangeName={setName}
        onBlurName={() => {}}
        honorific={honorific}
        onChangeHonorific={setHonorific}
        choices={DOCTOR_FIRST_HONORIFICS}
        readerGender={null}
        testID="sample-honorific-name"
      />
      <SelectableTileGroup label="طريقة الدعوة" hasChoice>
        <SelectableTile
          icon={Mail}
          title="بالبريد الإلكتروني"
          description="تظهر الدعوة لمن ينشئ حسابًا بهذا البريد."
          isSelected={way === 'email'}
          onSelect={() => setWay('email')}
        >
          {way === 'email' && <LabelledTextBox label="البريد الإلكتروني" inputMode="email" />}
        </SelectableTile>
        <SelectableTile
          title="برمز"
          description="من ٨ أرقام، يُعطى باليد."
          isSelected={way === 'code'}
          onSelect={() => setWay('code')}
        />
        <SelectableTile
          title="برسالة"
          reason="لا تُرسل العيادة رسائل بعد."
          isSelected={false}
          isDisabled
          onSelect={() => {}}
        />
      </SelectableTileGroup>
    </View>
  );
}
