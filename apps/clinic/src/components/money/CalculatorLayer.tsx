import Delete from 'lucide-react-native/icons/delete';
import { type RefObject, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { evaluateExpression } from '#/utils/evaluateExpression';
import { mergeClasses } from '#/utils/mergeClasses';
import { toPlainNumbers } from '#/utils/toPlainNumbers';
import { Button, ButtonText } from '../Button';
import { IconButton } from '../IconButton';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { Text } from '../Text';

export { default as CalculatorIcon } from 'lucide-react-native/icons/calculator';

type Key = { label: string; value: string; look?: 'clear' | 'operator' | 'equals' };
const digit = (value: string): Key => ({ label: value, value });
const operator = (label: string, value = label): Key => ({ label, value, look: 'operator' });

const ROWS: readonly Key[][] = [
  [{ label: 'C', value: 'clear', look: 'clear' }, operator('('), operator(')'), operator('÷', '/')],
  [digit('7'), digit('8'), digit('9'), operator('×', '*')],
  [digit('4'), digit('5'), digit('6'), operator('−', '-')],
  [digit('1'), digit('2'), digit('3'), operator('+')],
  [digit('0'), digit('.'), { label: '=', value: 'equals', look: 'equals' }],
];

const looks = {
  clear: { box: 'bg-error-100', text: 'text-error-700' },
  operator: { box: 'bg-background-200', text: 'text-primary-700' },
  equals: { box: 'bg-primary-600', text: 'text-background-0' },
};

/**
 * The result of an expression as text; an invalid one is returned as it is. Three decimals get a last zero, so that
 * whoever reckons on with them doesn't mean thousands.
 */
const evaluate = (expression: string, currency: string) => {
  const result = evaluateExpression(expression, '.', currency);
  return result === undefined ? expression.trim() : String(result).replace(/\.\d{3}$/, '$&0');
};

type Props = {
  value: string;
  /** The amount's currency, by which the numbers are read. Until one is chosen, that is the clinic's own. */
  currency?: string;
  onChange: (text: string) => void;
  isOpen: boolean;
  onClose: () => void;
  onOpen?: () => void;
};

/** A calculator for an amount. However it is closed, its result becomes the amount; if it is empty, nothing changes. */
export function CalculatorLayer({ value, currency: chosen, onChange, isOpen, onClose, onOpen }: Props) {
  const ownCurrency = useDefaultCurrency();
  const currency = chosen || ownCurrency;
  const latest = useRef('');
  const keypad = useRef<View>(null);
  const finish = () => {
    const result = evaluate(latest.current, currency);
    if (result) onChange(result);
    onClose();
  };
  return (
    <ResponsiveLayer
      title="الآلة الحاسبة"
      size="xs"
      isOpen={isOpen}
      onOpen={onOpen}
      onClose={finish}
      testID="calculator"
      useScrollView={false}
      initialFocusRef={keypad}
    >
      {isOpen && <Keypad {...{ currency, latest }} initial={value} focusRef={keypad} onDone={finish} />}
    </ResponsiveLayer>
  );
}

const LTR_ISOLATE = '\u2066';

type KeypadProps = {
  initial: string;
  currency: string;
  latest: RefObject<string>;
  focusRef: RefObject<View | null>;
  onDone: () => void;
};
type KeyPress = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'altKey' | 'preventDefault' | 'stopPropagation'>;

function Keypad({ initial, currency, latest, focusRef, onDone }: KeypadProps) {
  const [expression, setExpression] = useState(initial);
  latest.current = expression;

  const press = (value: string) =>
    setExpression((before) => {
      if (value === 'clear') return '';
      return value === 'equals' ? evaluate(before, currency) : before + value;
    });
  const erase = () => setExpression((before) => before.slice(0, -1));
  const type = (event: KeyPress) => {
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    const key = /^[,،٫]$/.test(event.key) ? '.' : toPlainNumbers(event.key);
    // If there is nothing left to compute, Enter takes the number.
    if (key === 'Enter' && /^-?[\d.]*$/.test(expression)) onDone();
    else if (key === 'Enter' || key === '=') press('equals');
    else if (key === 'Backspace' || key === 'Delete') erase();
    else if (key.toLowerCase() === 'c') press('clear');
    else if (/^[\d.+\-*/()]$/.test(key)) press(key);
    else return;
    event.preventDefault();
    event.stopPropagation();
  };

  return (
    <View ref={focusRef} tabIndex={-1} className="gap-3 px-4 pb-4 outline-0 [direction:ltr]" {...{ onKeyDown: type }}>
      {/* In the capture phase: the button that was pressed last has the focus, and would take Enter for a press. */}
      <View className="gap-3" {...{ onKeyDownCapture: type }}>
        <View className="flex-row items-center gap-2">
          <Text
            numberOfLines={1}
            // A long expression is cut at its beginning, for which browsers need `dir="rtl"`.
            ellipsizeMode="head"
            {...{ dir: 'rtl' }}
            testID="calculator-display"
            role="status"
            className="min-h-[48px] flex-1 rounded-md bg-background-100 px-3 py-2 text-right font-num text-2xl"
          >
            {LTR_ISOLATE + (expression.replaceAll('/', '÷').replaceAll('*', '×') || '0')}
          </Text>
          <IconButton icon={Delete} label="مسح آخر رقم" onPress={erase} />
        </View>
        {ROWS.map((row) => (
          <View key={row[0]?.label} className="flex-row gap-2">
            {row.map(({ label, value, look }) => (
              <Pressable
                key={label}
                role="button"
                // No stops for Tab: people with a keyboard type.
                tabIndex={-1}
                onPress={() => press(value)}
                className={mergeClasses(
                  'h-12 items-center justify-center rounded-md active:opacity-70',
                  label === '0' ? 'flex-[2]' : 'flex-1',
                  look ? looks[look].box : 'bg-background-100',
                )}
              >
                <Text className={mergeClasses('font-num-bold text-xl', look && looks[look].text)}>{label}</Text>
              </Pressable>
            ))}
          </View>
        ))}
      </View>
      <Button size="lg" onPress={onDone}>
        <ButtonText>تمّ</ButtonText>
      </Button>
    </View>
  );
}
