import { isolateLtr } from '@quorvelane/domain/arabic';
import { Image, type ImageSourcePropType, View } from 'react-native';
import { Text } from '#/components/Text';

export type IconLabelProps = {
  /** A lighter label before the text, such as "آخر نشاط". */
  prefix?: string;
  image?: ImageSourcePropType;
  emoji?: string;
  /** Set it for Latin words with numbers, which an Arabic line would put out of order. */
  ltr?: boolean;
  text: string;
};

/** A short text with a picture or emoji before it. */
export const IconLabel = ({ prefix, image, emoji, ltr = false, text }: IconLabelProps) => (
  <View className="shrink flex-row items-center gap-1">
    {prefix && <Text className="text-typography-500 text-xs">{prefix}</Text>}
    {image && <Image source={image} aria-hidden style={{ width: 16, height: 16 }} />}
    {emoji && (
      <Text aria-hidden className="text-xs">
        {emoji}
      </Text>
    )}
    <Text className="shrink text-typography-500 text-xs">{ltr ? isolateLtr(text) : text}</Text>
  </View>
);
