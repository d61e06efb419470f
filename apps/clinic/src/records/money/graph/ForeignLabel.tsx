import { View } from 'react-native';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

/** `x` and `y` are coordinates in the SVG. */
type Props = { x: number; y: number; text?: string };
type BoxProps = Omit<Props, 'x'> & { left: number; width: number; className?: string };

const HEIGHT = 30;
const ABOVE = 14;
const [NARROWEST, WIDEST, OF_A_LETTER] = [60, 80, 10];

const Box = ({ left, y, width, text, className }: BoxProps) => (
  <View className="absolute justify-center" style={{ left, top: y - ABOVE, width, height: HEIGHT }}>
    <Text className={mergeClasses('text-typography-600 text-xs', className)} style={{ direction: 'rtl' }}>
      {text?.split('\n').map((line, index) => (
        <Text
          key={line}
          className={mergeClasses('text-typography-600 text-xs', /\p{Nd}/u.test(line) && 'font-num', className)}
        >
          {index > 0 && '\n'}
          {line}
        </Text>
      ))}
    </Text>
  </View>
);

const labelWidth = (text = '') => Math.min(WIDEST, Math.max(NARROWEST, text.length * OF_A_LETTER));

/** A label of the financial graph. It lies above the SVG, whose own text elements don't join Arabic letters well. */
export const ForeignLabel = ({ x, text, isOnDisc, ...place }: Props & { isOnDisc?: boolean }) => {
  const width = labelWidth(text);
  return (
    <Box
      {...place}
      text={text}
      left={x - width / 2}
      width={width}
      className={mergeClasses('text-center', isOnDisc && 'text-background-0')}
    />
  );
};

/** The label of an amount on the graph's axis. */
export const RevenueLabel = ({ x, ...label }: Props) => <Box {...label} left={x - 20} width={NARROWEST} />;
