import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  isMine: boolean;
  className: string;
  /** The author's name. The user's own messages show none. */
  before?: ReactNode;
  /** The message's time, or whether it could be sent. */
  after: ReactNode;
  children: ReactNode;
};

/** One message: the user's own stand at the end of the row, all others at its start. */
export const Bubble = ({ isMine, className, before, after, children }: Props) => (
  <View className={mergeClasses('gap-1 px-4 py-2', isMine ? 'items-end' : 'items-start')}>
    {isMine ? <Text className="sr-only">رسالتك:</Text> : before}
    <View
      className={mergeClasses(
        'max-w-[85%] gap-2 rounded-lg px-3 py-2',
        isMine ? 'rounded-ee-xs' : 'rounded-es-xs',
        className,
      )}
    >
      {children}
    </View>
    {after}
  </View>
);
