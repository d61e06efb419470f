/*
 * Draws the inbox's two kinds of rows with a shared icon: a stored ticket with its state, date and
 * unread count, and an unsent message whose ticket isn't listed. Both pass the user's words
 * through `SensitiveText`, and both mark what could not be sent with `Unsent`.
 */
import MessageCircle from 'lucide-react-native/icons/message-circle';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { CountPill } from '#/components/CountPill';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useShortDate } from '#/library/locale/useShortDate';
import type { SupportTicket } from '#/library/support/rows/supportRows';
import { Unsent } from './Unsent';

/**
 * Names a ticket without any message, and labels the inbox's buttons that begin a conversation.
 */
export const NEW_TICKET = 'محادثة جديدة';

const OPEN = { label: 'مفتوحة', tone: 'success' } as const;
/**
 * Each status a ticket can have needs an entry, since the row destructures what it finds here and
 * would throw on undefined. Snoozed tickets look open to the user.
 */
const statuses = { open: OPEN, snoozed: OPEN, resolved: { label: 'مغلقة', tone: 'neutral' } } as const;

type Props = {
  ticket: SupportTicket;
  onPress: () => void;
  variant?: 'odd' | 'even';
  /** Whether the conversation has a message that could not be sent. */
  isUnsent?: boolean;
};

/** One of the user's conversations with the support. */
export function TicketRow({ ticket, onPress, variant, isUnsent = false }: Props) {
  const shortDate = useShortDate();
  const { status, last_message, last_message_at, created_at, unread_count } = ticket;
  const { label, tone } = statuses[status];
  // The title falls back in two steps: a ticket with a `last_message_at` but no text is shown as
  // an attachment, and one with neither as a new conversation. The date falls back likewise, from
  // the last message to the ticket's creation. `SensitiveText` is a text element already, so the
  // item is told not to wrap it in another.
  return (
    <ListDetailItem
      variant={variant}
      onPress={onPress}
      media={<TicketIcon />}
      main={
        <SensitiveText numberOfLines={1} className={unread_count > 0 ? 'font-semibold' : undefined}>
          {last_message || (last_message_at ? 'مرفق' : NEW_TICKET)}
        </SensitiveText>
      }
      wrapMainWithText={false}
      sub={
        <View className="flex-row items-center gap-3">
          <Text className="text-typography-500 text-xs">{shortDate(last_message_at || created_at)}</Text>
          {isUnsent && <Unsent />}
        </View>
      }
      side={
        <View className="items-end gap-1">
          <CountPill count={unread_count} label="غير مقروءة" />
          <Badge tone={tone} size="xs">
            {label}
          </Badge>
        </View>
      }
    />
  );
}

type FirstMessageProps = { text: string; onPress: () => void };

/** Stands for a conversation that the helpdesk doesn't list, by a message in it that could not be sent. */
export const UnsentTicketRow = ({ text, onPress }: FirstMessageProps) => (
  <ListDetailItem
    onPress={onPress}
    media={<TicketIcon />}
    main={<SensitiveText numberOfLines={1}>{text}</SensitiveText>}
    wrapMainWithText={false}
    sub={<Unsent />}
  />
);

const TicketIcon = () => <Icon as={MessageCircle} className="size-6 text-typography-600" />;
