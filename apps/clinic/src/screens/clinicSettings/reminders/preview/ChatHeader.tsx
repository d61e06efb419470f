/*
 * Draws the bar above the previewed chat: a round avatar, the sender's name and, for WhatsApp
 * alone, a line marking a business account. Its colours depend on both channel and scheme.
 */
import { isolateLtr } from '@quorvelane/reminder-messages';
import { View } from 'react-native';
import { SvgSymbol } from '#/components/icons/SvgSymbol';
import type { ColorScheme } from '#/utils/colorMaths';
import { ChatText } from './ChatText';
import { CHAT_HEADER_THEME, type PreviewChannel } from './chatThemes';

/**
 * Isolated as left-to-right where it is displayed, so that the Latin name keeps its order amid
 * Arabic; the spoken label uses it bare.
 */
const SENDER = 'Quorvelane';
const BUSINESS = 'حساب تجاري';
/**
 * Within the header's minimum height of 48 this leaves 8 above and 8 below.
 */
const AVATAR = 32;

/** The head of the chat. It names Quorvelane as the sender, as on patients' phones; the message names the clinic. */
export function ChatHeader({ channel, scheme }: { channel: PreviewChannel; scheme: ColorScheme }) {
  const { background, text, subtext } = CHAT_HEADER_THEME[channel][scheme];
  return (
    <View className="flex-row items-center gap-2.5 px-3" style={{ minHeight: 48, backgroundColor: background }}>
      <View
        role="img"
        aria-label={SENDER}
        className="overflow-hidden rounded-full"
        style={{ width: AVATAR, height: AVATAR }}
      >
        <SvgSymbol width={AVATAR} height={AVATAR} />
      </View>
      <View className="shrink">
        <ChatText isBold color={text}>
          {isolateLtr(SENDER)}
        </ChatText>
        {channel === 'whatsapp' && (
          <ChatText isSmall color={subtext}>
            {BUSINESS}
          </ChatText>
        )}
      </View>
    </View>
  );
}
