import { DiagonalStripes } from '#/components/DiagonalStripes';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import type { BlockRoom } from './blockRoom';
import { blockTextsOf, shortTextOf } from './blockTexts';
import type { BlockedItemMeta } from './calendarItem';
import { EventTypeIcon } from './EventTypeIcon';

type Props = { meta: BlockedItemMeta; room: BlockRoom };

/** An absence, or a closure of the clinic, in the background of a day's column. */
export function BlockedTime({ meta, room: { isHigh, name, below } }: Props) {
  const { background, removeBackground, text, textSub } = useGetAccessibleColors()(null);
  const texts = blockTextsOf(meta);
  const isBelow = below.length > 0 && texts.detail;
  return (
    <PlainView
      aria-hidden
      className={`flex-1 items-start rounded-sm px-1.5 native:overflow-hidden ${isHigh ? 'py-1.5' : 'justify-center'}`}
    >
      <DiagonalStripes base={background} accent={removeBackground} />
      {name && (
        <PlainView className="max-w-full flex-row items-center gap-1 rounded-full bg-background-0 px-2">
          <EventTypeIcon type={meta.type} color={textSub} />
          <PlainText isSensitive lines={1} className="font-medium text-xs" style={{ color: text }}>
            {isBelow ? texts.name : shortTextOf(meta)}
          </PlainText>
        </PlainView>
      )}
      {isBelow && (
        <PlainText isSensitive lines={1} className="px-2 font-sans text-xs" style={{ color: textSub }}>
          {texts.detail}
        </PlainText>
      )}
    </PlainView>
  );
}
