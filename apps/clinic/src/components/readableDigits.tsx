import { Text } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';

const DIGITS = /([\d٠-٩:]+)/;

/** The words of a text as they are, and its numbers in their own font: in the font of words "٦:٠٠" reads "٦:..". */
export const readableDigits = (text: string, className?: string) =>
  text.split(DIGITS).map((part, index) =>
    index % 2 === 1 ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no other name, and are drawn anew together
      <Text key={index} className={mergeClasses('font-num', className)}>
        {part}
      </Text>
    ) : (
      part
    ),
  );
