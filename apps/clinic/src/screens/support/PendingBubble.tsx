/*
 * Draws a message of the user's by its `local_state`: 'failed' turns the bubble red and offers
 * buttons, while other states show it as being sent. The content isn't passed through
 * `SupportMarkdown`, so markdown signs stay as typed here.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { ANDROID_TEXT_CUT_OFF_WORKAROUND } from '#/device/textEnd';
import type { SupportMessage } from '#/library/support/rows/supportRows';
import { mergeClasses } from '#/utils/mergeClasses';
import { Bubble } from './Bubble';
import { Unsent } from './Unsent';

type Props = {
  message: SupportMessage;
  /** Undefined where nobody would read it. */
  onRetry?: () => void;
  /**
   * Gets no id, so the caller has to bind the message's own id into it, as with `onRetry`.
   */
  onDiscard: () => void;
};

/** A message of the user's that the helpdesk hasn't received yet. */
export function PendingBubble({ message: { content, local_state }, onRetry, onDiscard }: Props) {
  // An absent state also counts as sending, so a message can be neither retried nor discarded
  // before it is marked as failed.
  const hasFailed = local_state === 'failed';
  return (
    <Bubble
      isMine
      className={hasFailed ? 'border border-error-300 bg-error-100' : 'bg-primary-400'}
      after={
        hasFailed ? (
          <View className="flex-row items-center gap-3">
            <Unsent />
            {onRetry && <Action label="إعادة المحاولة" onPress={onRetry} />}
            <Action label="حذف" onPress={onDiscard} />
          </View>
        ) : (
          <Text className="text-typography-500 text-xs">جارٍ الإرسال...</Text>
        )
      }
    >
      <Text selectable className={mergeClasses(hasFailed ? 'text-error-800' : 'text-typography-0')}>
        {content}
        {ANDROID_TEXT_CUT_OFF_WORKAROUND}
      </Text>
    </Bubble>
  );
}

/**
 * `PendingBubble` can use this constant although it stands below, because it runs only after the
 * whole module has been evaluated.
 */
const Action = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Button variant="link" action="negative" size="xs" onPress={onPress} className="px-0">
    <ButtonText className="underline">{label}</ButtonText>
  </Button>
);
