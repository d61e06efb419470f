/*
 * Draws the avatar and lays marks for the sync state over it. Any state puts its icon on a
 * coloured circle at the bottom; a banned one also fades the avatar and adds a red dot at the top.
 * Without a state, the plain avatar remains.
 */
import { View } from 'react-native';
import { Avatar } from '#/components/Avatar';
import { Icon } from '#/components/Icon';
import { mergeClasses } from '#/utils/mergeClasses';
import type { SyncState } from './useSyncState';

/**
 * A full Record: a tone added to SyncState fails type checking until it has a colour here.
 */
const tones: Record<SyncState['tone'], string> = {
  syncing: 'bg-success-700',
  warning: 'bg-warning-700',
  expired: 'bg-error-700',
  banned: 'bg-error-800',
};

type Props = {
  userId: string;
  /**
   * May be empty, as while no profile is available; a question mark then takes its place.
   */
  name: string;
  sync: SyncState | null;
};

/** The user's avatar, with the state of the sync. */
export function ProfileAvatar({ userId, name, sync }: Props) {
  const isBanned = sync?.tone === 'banned';
  return (
    <View>
      <Avatar name={name || '؟'} userId={userId} className={isBanned && 'opacity-40'} />
      {isBanned && (
        <View
          testID="banned-badge"
          className="-end-0.5 -top-0.5 absolute size-3 rounded-full border border-background-0 bg-error-600"
        />
      )}
      {sync && (
        <View
          className={mergeClasses(
            '-bottom-1 -end-1 absolute size-5 items-center justify-center rounded-full border border-primary-50',
            tones[sync.tone],
          )}
        >
          <Icon as={sync.icon} className="size-3 text-background-0" />
        </View>
      )}
    </View>
  );
}
