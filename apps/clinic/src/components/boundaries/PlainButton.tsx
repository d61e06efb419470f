import { Pressable, Text } from 'react-native';

// Readable on white and on black, as nobody knows here which of them is behind it.
export const PLAIN_INK = '#808080';

const frame = { borderWidth: 1, borderColor: PLAIN_INK, borderRadius: 10, paddingVertical: 12, paddingHorizontal: 24 };

/** For what is shown outside of the theme. */
export const PlainButton = ({ title, onPress }: { title: string; onPress: () => void }) => (
  <Pressable role="button" onPress={onPress} style={frame}>
    <Text style={{ textAlign: 'center', color: PLAIN_INK }}>{title}</Text>
  </Pressable>
);
