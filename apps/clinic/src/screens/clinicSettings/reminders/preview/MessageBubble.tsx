/*
 * Lays out a chat from top to bottom: the header bar, a chip with the day, then a bubble with the
 * message and its time. All texts, times and colours arrive as props, and nothing is computed or
 * stored here. MessageBody gets the clinic's number separately, to find it in the body.
 */
import { type DimensionValue, View } from 'react-native';
import type { ColorScheme } from '#/utils/colorMaths';
import { mergeClasses } from '#/utils/mergeClasses';
import { ChatHeader } from './ChatHeader';
import { ChatText } from './ChatText';
import type { ChatPalette, PreviewChannel } from './chatThemes';
import { MessageBody } from './MessageBody';
import type { PreviewContent } from './samples';

type Props = {
  /**
   * An empty or null header or footer is left out together with its row.
   */
  content: PreviewContent;
  sentAtClock: string;
  sentAtDay: string;
  /**
   * Only marks the number inside the body; it adds none to a body that lacks it.
   */
  clinicPhoneE164?: string;
  width: DimensionValue;
  /**
   * Has to be made for the same channel and scheme as the props below, because ChatHeader picks
   * its colours from those two and not from the palette.
   */
  palette: ChatPalette;
  /**
   * Also decides the bubble's corners: 18px for SMS, a smaller radius otherwise.
   */
  channel: PreviewChannel;
  scheme: ColorScheme;
};

/** One message in its chat, as the patient's phone shows it. The chat's background fills the available height. */
export const MessageBubble = ({
  content: { header, body, footer },
  sentAtClock,
  sentAtDay,
  clinicPhoneE164,
  width,
  palette,
  channel,
  scheme,
}: Props) => (
  <View className="grow overflow-hidden rounded-lg border border-outline-200" style={{ width }}>
    <ChatHeader channel={channel} scheme={scheme} />
    <View className="grow gap-2 p-3" style={{ backgroundColor: palette.canvas }}>
      <View className="self-center rounded-sm px-2 py-1" style={{ backgroundColor: palette.dayChip }}>
        <ChatText isSmall color={palette.timestamp}>
          {sentAtDay}
        </ChatText>
      </View>
      <View
        className={mergeClasses('gap-1 self-start px-3 py-2', channel === 'sms' ? 'rounded-[18px]' : 'rounded-md')}
        style={{ maxWidth: '92%', backgroundColor: palette.bubble }}
      >
        {header && (
          <ChatText isBold color={palette.text}>
            {header}
          </ChatText>
        )}
        <MessageBody body={body} phoneE164={clinicPhoneE164} palette={palette} />
        {footer && (
          <ChatText isSmall color={palette.timestamp}>
            {footer}
          </ChatText>
        )}
        <ChatText isSmall color={palette.timestamp} className="self-end">
          {sentAtClock}
        </ChatText>
      </View>
    </View>
  </View>
);
