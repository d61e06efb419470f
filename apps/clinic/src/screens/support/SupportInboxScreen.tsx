/*
 * Lists the user's conversations and opens one by pushing its id, or 'new', onto the route. Stored
 * tickets and unsent messages come from two hooks, and `Inbox` merges them into rows, so that an
 * unsent message stays reachable even if its ticket isn't listed. While the flag is off, the list
 * gives way to other ways of contact, with the unsent messages below them. Without tickets,
 * `Unavailable` tells loading, late, failed and offline apart.
 */
import { useValue } from '@legendapp/state/react';
import { router } from 'expo-router';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import Plus from 'lucide-react-native/icons/plus';
import { useMemo } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { MultipleFab } from '#/components/floating/MultipleFab';
import { PageList } from '#/components/lists/PageList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { useManualRefresh } from '#/components/useManualRefresh';
import { useIsTouch } from '#/components/viewport';
import { isSupportInboxEnabled$, resolveSupportInboxEnabled } from '#/library/flags/featureFlags';
import { isTrulyOffline$ } from '#/library/session/offline';
import type { SupportMessage, SupportTicket } from '#/library/support/rows/supportRows';
import { useSupportInbox } from '#/library/support/store/useSupportInbox';
import { useUnsentTickets } from '#/library/support/store/useUnsentTickets';
import { useTracking } from '#/library/tracking/useTracking';
import { SupportWays } from './SupportWays';
import { NEW_TICKET, TicketRow, UnsentTicketRow } from './TicketRow';
import { useIsLate } from './useIsLate';

const TITLE = 'الحصول على المساعدة';
/**
 * Shared by the list and the floating button, so both refer to this screen by the same key.
 */
const SCREEN_KEY = 'support-inbox';
const icon = stateIcon(MessageCircle);

/** A conversation with its unsent message, if any. `ticket` is absent if it never began, or can't be read now. */
type Row = { ticket?: SupportTicket; unsent?: SupportMessage };
/**
 * Serves as the list's key and as the last part of the route. A ticket's id wins, then the unsent
 * message's `ticket_id`; `||` also passes over empty ids. The empty row from `begin` has neither
 * and gives 'new', which the thread screen reads as a conversation that hasn't begun.
 */
const keyOf = ({ ticket, unsent }: Row) => ticket?.id || unsent?.ticket_id || 'new';
const open = (row: Row) => router.push(`/settings/support/${keyOf(row)}`);

/**
 * Stands outside the component, so the list gets the same function on every render.
 */
const renderItem = ({ item, index }: { item: Row; index: number }) => {
  const { ticket, unsent } = item;
  const onPress = () => open(item);
  // Rows without a ticket are built from an unsent message in `Inbox`; the fallback to '' only
  // satisfies the optional type.
  if (!ticket) return <UnsentTicketRow text={unsent?.content ?? ''} onPress={onPress} />;
  // The index counts the unsent rows at the top too: with one of them, the first ticket has index
  // 1 and is 'odd'.
  const variant = index % 2 === 1 ? 'odd' : 'even';
  return <TicketRow ticket={ticket} onPress={onPress} variant={variant} isUnsent={unsent !== undefined} />;
};

/** The user's conversations with the support. */
export function SupportInboxScreen() {
  const isEnabled = resolveSupportInboxEnabled(useValue(isSupportInboxEnabled$));
  // Has to stand above the early return, as hooks must run in the same order on every render.
  // `Inbox` reads the same data for itself.
  const unsent = useUnsentTickets();
  if (!isEnabled) {
    // What the user wrote stays within reach while the inbox is off: a press opens the thread
    // screen, where a failed message can be discarded.
    return (
      <SettingsPage title={TITLE} beginsStack className="justify-center gap-6 px-6">
        <SupportWays />
        {[...unsent].map(([ticketId, message]) => (
          <UnsentTicketRow key={ticketId} text={message.content} onPress={() => open({ unsent: message })} />
        ))}
      </SettingsPage>
    );
  }
  return (
    <FabProvider>
      <Inbox />
    </FabProvider>
  );
}

function Inbox() {
  const isTouch = useIsTouch();
  const { trackEvent } = useTracking();
  const { tickets, isLoading, hasFailed } = useSupportInbox();
  const unsent = useUnsentTickets();
  const { headerButton } = useManualRefresh({ keys: [['support']], testID: 'support-refresh' });
  // Unsent messages without a listed ticket come first, then the tickets in the order they
  // arrived. With tickets a and b and unsent messages for b and c, the rows are c alone, a, and b
  // with its message. The set of known ids keeps b from appearing twice, which would also give two
  // rows the same key.
  const rows = useMemo<Row[]>(() => {
    const known = new Set(tickets.map(({ id }) => id));
    const strays = [...unsent.values()].filter(({ ticket_id }) => !known.has(ticket_id));
    return [
      ...strays.map((message) => ({ unsent: message })),
      ...tickets.map((ticket) => ({ ticket, unsent: unsent.get(ticket.id) })),
    ];
  }, [tickets, unsent]);
  const begin = () => {
    trackEvent('support:opened_new_conversation');
    open({});
  };
  // Only when loading has ended without failure does an empty list mean that there are no
  // conversations yet.
  const isAvailable = !isLoading && !hasFailed;

  // The list and `Unavailable` can show together: the former asks for rows, the latter for missing
  // tickets. With one unsent message and no ticket loaded, the message stands above the spinner or
  // the other ways of contact. The invitation to begin needs an available inbox without rows, so
  // it never joins either of them.
  return (
    <SettingsPage
      title={TITLE}
      beginsStack
      useScrollView={false}
      headerRight={() => (
        <View className="flex-row items-center gap-2">
          {headerButton}
          {!isTouch && (
            <Button size="sm" onPress={begin}>
              <ButtonIcon as={Plus} />
              <ButtonText>{NEW_TICKET}</ButtonText>
            </Button>
          )}
        </View>
      )}
    >
      {rows.length > 0 && (
        <PageList rows={rows} keyOf={keyOf} renderItem={renderItem} estimatedItemSize={60} placeKey={SCREEN_KEY} />
      )}
      {rows.length === 0 && isAvailable && (
        <View className="flex-1 items-center justify-center px-6">
          <NonIdealState
            icon={icon}
            title="لا محادثات بعد"
            subtitle="عند أي سؤال أو مشكلة تكفي سطور قليلة، ويصل الردّ إلى هنا."
            action={{ label: NEW_TICKET, icon: Plus, onPress: begin }}
          />
        </View>
      )}
      {tickets.length === 0 && !isAvailable && (
        <View className="flex-[2] items-center justify-center px-6">
          <Unavailable isLoading={isLoading} />
        </View>
      )}
      {isTouch && rows.length > 0 && isAvailable && (
        <MultipleFab
          screenKey={SCREEN_KEY}
          primary={{ icon: Plus, label: NEW_TICKET, placement: 'bottom left', onPress: begin }}
        />
      )}
      <FabSlot />
    </SettingsPage>
  );
}

/** Stands in place of the list. Online, it soon names other ways to reach the support instead of a spinner. */
function Unavailable({ isLoading }: { isLoading: boolean }) {
  const isOffline = useValue(isTrulyOffline$);
  const isLate = useIsLate(isLoading);
  // Checked first, so that a load that is late or has failed for want of a connection is explained
  // as such.
  if (isOffline) {
    return (
      <NonIdealState
        icon={icon}
        title="لا اتصال بالإنترنت"
        subtitle="تظهر محادثاتك مع فريق الدعم هنا حين يعود الاتصال."
      />
    );
  }
  // A failed load has `isLoading` false and names the other ways at once; a running one shows the
  // spinner until `useIsLate` reports true.
  return isLoading && !isLate ? <Spinner size="large" /> : <SupportWays />;
}
