/*
 * Lays out one note: its demonstration if it has one, the heading with an optional beta badge, and
 * the description.
 */
import { View } from 'react-native';
import { BetaBadge } from '#/components/BetaBadge';
import { Text } from '#/components/Text';
import type { WhatsNewEntry } from './whatsNewItem';

/** One note on something new. */
export function WhatsNewPage({ entry }: { entry: WhatsNewEntry }) {
  const { header, description, Demonstration, beta } = entry.item;
  // Only a string is styled here; a description given as an element must bring its own text style.
  return (
    <View className="w-full gap-2">
      {Demonstration && <Demonstration />}
      <View className="flex-row flex-wrap items-center pt-2">
        <Text role="heading" aria-level={2} className="font-bold text-lg">
          {header}
        </Text>
        {beta && <BetaBadge size="sm" />}
      </View>
      {typeof description === 'string' ? <Text className="text-typography-700">{description}</Text> : description}
    </View>
  );
}
