/*
 * Shows one conversation with its composer, for an existing ticket or for one that begins with the
 * first message. `useSupportThread` supplies the messages and the actions on them; `Messages`
 * draws these as a list or puts a notice in their place, and the composer's text goes back through
 * `send`. When a ticket is created, only the route's parameter changes, and the hook then gets the
 * new id instead of null. While the flag is off, just the other ways of contact and the thread's
 * messages show.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import { useValue } from '@legendapp/state/react';
import { useLocalSearchParams, useNavigation } from 'expo-router';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import { useCallback, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { useKeyboardInset } from '#/components/KeyboardAvoidingFooter';
import { LegendList } from '#/components/lists/LegendList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { SensitiveArea } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useManualRefresh } from '#/components/useManualRefresh';
import { isSupportInboxEnabled$, resolveSupportInboxEnabled } from '#/library/flags/featureFlags';
import { isTrulyOffline$ } from '#/library/session/offline';
import { isPendingMessage, type SupportMessage } from '#/library/support/rows/supportRows';
import { type SupportThread, useSupportThread } from '#/library/support/store/useSupportThread';
import { Composer } from './Composer';
import { authorOf, MessageBubble } from './MessageBubble';
import { plainTextOf } from './markdown/readMarkdown';
import { PendingBubble } from './PendingBubble';
import { SupportWays } from './SupportWays';
import { useIsLate } from './useIsLate';

const icon = stateIcon(MessageCircle);
const keyOf = ({ id }: SupportMessage) => id;

/** One conversation with the support, or a new one. */
export function SupportThreadScreen() {
  // A missing parameter and the 'new' that the inbox pushes mean the same.
  const { ticketId = 'new' } = useLocalSearchParams<{ ticketId?: string }>();
  const isNew = ticketId === 'new';
  const navigation = useNavigation<{ setParams: (params: { ticketId: string }) => void }>();
  const isEnabled = resolveSupportInboxEnabled(useValue(isSupportInboxEnabled$));
  // Only the parameter changes, so the screen stays mounted, and what the user types meanwhile isn't lost.
  const onTicketCreated = (created: string) => navigation.setParams({ ticketId: created });
  // Called before the flag is checked, both to keep the order of hooks and because the disabled
  // screen draws its messages too.
  const thread = useSupportThread(isNew ? null : ticketId, { onTicketCreated });
  const { headerButton, onRefresh } = useManualRefresh({ keys: [['support']], testID: 'support-refresh' });
  // Stays null while a notice stands in place of the list, hence the optional call in `send`.
  const list = useRef<LegendListRef>(null);

  const send = (text: string) => {
    // The list follows new messages only while it is near its end. Scrolling there first means
    // that a user who had read further up still sees the message just sent.
    void list.current?.scrollToEnd({ animated: false });
    void thread.send(text);
  };
  if (!isEnabled) {
    // No `onRetry` is passed here, so a failed message offers only to be discarded.
    return (
      <SettingsPage title="الحصول على المساعدة" parentHref="/settings/support" className="justify-center gap-6 px-6">
        <SupportWays />
        {thread.messages.map((message) => (
          <PendingBubble key={message.id} message={message} onDiscard={() => thread.discard(message.id)} />
        ))}
      </SettingsPage>
    );
  }
  // For a new conversation the composer gets 'new' as its `ticketId`, so the draft is looked up
  // under that word until a ticket exists.
  return (
    <SettingsPage
      title={isNew ? 'محادثة جديدة' : 'المحادثة'}
      parentHref="/settings/support"
      useScrollView={false}
      headerRight={() => !isNew && headerButton}
    >
      <View className="min-h-0 flex-1 border-outline-200 border-t">
        <Messages thread={thread} list={list} onRefresh={onRefresh} />
      </View>
      {thread.messages.length > 0 && (
        <Text className="px-4 py-2 text-center text-typography-500 text-xs">
          يمكنك إغلاق هذه المحادثة ومتابعة عملك، وسيصلك إشعار ضمن التطبيق فور وصول الرّدّ منّا.
        </Text>
      )}
      <Composer ticketId={ticketId} canSend={thread.canSend} onSend={send} />
    </SettingsPage>
  );
}

type StateProps = Pick<Parameters<typeof NonIdealState>[0], 'title' | 'subtitle' | 'action'>;

function State(props: StateProps) {
  // An open keyboard leaves little height, so the notice takes its compact form while one is up.
  const isWriting = useKeyboardInset() > 0;
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      contentContainerClassName="grow items-center justify-center px-6 py-4"
    >
      <NonIdealState icon={icon} variant={isWriting ? 'compact' : 'default'} {...props} />
    </ScrollView>
  );
}

type MessagesProps = { thread: SupportThread; list: React.RefObject<LegendListRef | null>; onRefresh: () => void };

function Messages({ thread, list, onRefresh }: MessagesProps) {
  const { messages, isLoading, hasFailed, retry, discard } = thread;
  const isOffline = useValue(isTrulyOffline$);
  const isLate = useIsLate(isLoading);
  // Waiting counts as missing once the device is offline or the load is late. Online and early,
  // `isLoading` alone leaves this false, and a spinner shows instead.
  const isMissing = hasFailed || (isLoading && (isOffline || isLate));
  // Also passed as `extraData`, so its identity tells the list whether to redraw its rows. It
  // changes only with `retry` or `discard`; a new function on each render would redraw them each
  // time.
  const renderItem = useCallback(
    ({ item }: { item: SupportMessage }) =>
      isPendingMessage(item) ? (
        <PendingBubble message={item} onRetry={() => void retry(item.id)} onDiscard={() => discard(item.id)} />
      ) : (
        <MessageBubble message={item} />
      ),
    [retry, discard],
  );

  const isOnItsWay = isLoading && !isMissing;
  // A message that was just written shows at once, also while the others are loading.
  if (messages.length > 0) {
    // The spinner floats over the messages, so it moves none of them when it goes. `Announcement`
    // mounts only after a successful load, because it takes the answer present at that moment as
    // already known.
    return (
      <SensitiveArea>
        <LegendList
          ref={list}
          data={messages}
          keyExtractor={keyOf}
          renderItem={renderItem}
          extraData={renderItem}
          estimatedItemSize={90}
          alignItemsAtEnd
          initialScrollAtEnd
          maintainScrollAtEnd
          maintainScrollAtEndThreshold={0.2}
          maintainVisibleContentPosition
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode="on-drag"
          style={{ flex: 1 }}
        />
        {isOnItsWay && (
          <View className="absolute inset-x-0 top-4 items-center">
            <Spinner />
          </View>
        )}
        {!isLoading && !hasFailed && <Announcement messages={messages} />}
      </SensitiveArea>
    );
  }
  if (isOnItsWay) {
    return (
      <View className="flex-1 items-center justify-center">
        <Spinner size="large" />
      </View>
    );
  }
  // Offline, a retry could not succeed, so no button is offered; otherwise it refreshes through
  // the same function as the header.
  if (isMissing) {
    return (
      <State
        title="تعذّر عرض المحادثة"
        subtitle={
          isOffline ? 'تظهر الرسائل هنا حين يعود الاتصال بالإنترنت.' : 'لم تضِع أي رسالة، وهي محفوظة لدى فريق الدعم.'
        }
        action={isOffline ? undefined : { label: 'إعادة المحاولة', onPress: onRefresh }}
      />
    );
  }
  // Reached only with no messages, no load under way and no failure, as in a new conversation.
  return <State title="اكتب رسالتك" subtitle="صف المشكلة التي تواجهها وسيصلك ردّ فريق الدعم هنا." />;
}

/** Announces new answers to screen readers. The list as a live region would also read out old messages on scrolling. */
function Announcement({ messages }: { messages: readonly SupportMessage[] }) {
  // Whatever the user didn't write counts as an answer, including those of type 'AI'.
  const answer = messages.findLast(({ author_type }) => author_type !== 'customer');
  // `useRef` keeps the value of the first render, so this stays the id of the answer present on
  // mounting, or undefined if there was none. Mounted with answer 5, the text is empty; when 6
  // arrives, its author and words appear and are read out. A later message of the user's leaves 6
  // as the last answer, so the text stays the same and isn't repeated.
  const known = useRef(answer?.id);
  return (
    <Text aria-live="polite" className="sr-only">
      {answer && answer.id !== known.current ? `${authorOf(answer)}: ${plainTextOf(answer.content)}` : ''}
    </Text>
  );
}
