import { dropDirectionMarks, toWesternDigits } from '@quorvelane/domain/arabic';
import type { CreateUserFormValues } from '@quorvelane/superadmin-db/accountForms';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Field, FieldMessage } from '#/components/Field';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { readCopiedText } from '#/device/clipboard';
import { applyPastedIdentity } from './pastedIdentity';

type Applied = ReturnType<typeof applyPastedIdentity>;
type Contacts = Parameters<typeof applyPastedIdentity>[1];
type Props = { values: CreateUserFormValues; onApply: (contacts: Omit<Applied, 'applied'>) => void };

/**
 * Reads the contacts in a message, as a whole and line by line: a phone number below another number, such as that in a
 * postal address, can be recognized only by itself.
 */
const applyMessage = (text: string, current: Contacts): Applied =>
  [text, ...text.split('\n')].reduceRight<Applied>(
    (found, part) => {
      const next = applyPastedIdentity(part, found);
      return { ...next, applied: next.applied || found.applied };
    },
    { ...current, applied: false },
  );

/** Fills in the e-mail address and phone number from a customer's message. */
export function PasteIdentity({ values, onApply }: Props) {
  /** The text that is pasted by hand, because the clipboard can't be read. */
  const [pasted, setPasted] = useState<string>();
  const [isFruitless, setIsFruitless] = useState(false);

  const apply = (text: string) => {
    // Messages and our own pages have Arabic digits, and invisible direction marks.
    const plain = applyMessage(toWesternDigits(dropDirectionMarks(text)), values);
    const { applied, ...contacts } = plain.applied ? plain : applyPastedIdentity(text, values);
    setIsFruitless(!applied && text.trim() !== '');
    if (applied) onApply(contacts);
    return applied;
  };
  const paste = async () => {
    const text = await readCopiedText().catch(() => '');
    if (!text.trim()) setPasted('');
    else apply(text);
  };
  const error = isFruitless ? 'لا بريد إلكتروني ولا رقم هاتف في هذا النصّ.' : undefined;
  return (
    <View className="mb-4 gap-2 rounded-lg bg-background-100 p-3">
      <View className="flex-row items-center gap-3">
        <Text className="flex-1 text-sm text-typography-600">من رسالة فيها البريد أو الرقم</Text>
        <Button size="sm" variant="outline" onPress={paste} testID="paste-identity">
          <ButtonIcon as={ClipboardList} />
          <ButtonText>لصق</ButtonText>
        </Button>
      </View>
      {pasted === undefined ? (
        error && <FieldMessage error={error} className="mb-0" />
      ) : (
        <Field label="نصّ الرسالة" error={error} helper="تعذّرت قراءة الحافظة: يُلصق النصّ هنا." messageClassName="mb-0">
          {() => (
            <TextBox
              multiline
              autoFocus
              value={pasted}
              onChangeText={(text) => setPasted(apply(text) ? undefined : text)}
              aria-label="نصّ الرسالة"
              testID="pasted-text"
            />
          )}
        </Field>
      )}
    </View>
  );
}
