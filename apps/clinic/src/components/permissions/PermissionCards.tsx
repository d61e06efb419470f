import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useIsMobile } from '../viewport';

/** `size` is the card's approximate number of rows. */
type Card = { key: string; size: number; content: ReactNode };

/** Distributes the cards over two columns: each goes to the shorter one. */
const share = (cards: readonly Card[]) => {
  const columns = [
    { height: 0, cards: [] as Card[] },
    { height: 0, cards: [] as Card[] },
  ] satisfies [unknown, unknown];
  for (const card of cards) {
    const column = columns[1].height < columns[0].height ? columns[1] : columns[0];
    column.cards.push(card);
    column.height += card.size;
  }
  return columns.map((column) => column.cards);
};

/**
 * Cards one below the other: on wide windows in two columns of their own, so that short and tall ones leave no holes.
 */
export function PermissionCards({ cards }: { cards: readonly Card[] }) {
  const isMobile = useIsMobile();
  return (
    <View className="flex-row flex-wrap gap-3">
      {(isMobile ? [cards] : share(cards)).map((column) => (
        <View key={column[0]?.key} className={isMobile ? 'flex-1 gap-3' : 'min-w-[320px] flex-1 gap-3'}>
          {column.map(({ key, content }) => (
            <View key={key}>{content}</View>
          ))}
        </View>
      ))}
    </View>
  );
}
