/*
 * Draws a round badge for an upload's state: a button where the upload offers an action, otherwise
 * an image that can't be pressed. The icon and colour come from a table by status, and the words
 * serve as both tooltip and accessible label. A press passes the offered action to the explorer.
 */
import ArrowUp from 'lucide-react-native/icons/arrow-up';
import Clock from 'lucide-react-native/icons/clock';
import Pause from 'lucide-react-native/icons/pause';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import { Pressable, View } from 'react-native';
import { TransferBadgeGlyph } from '#/components/files/TransferBadgeGlyph';
import type { IconComponent } from '#/components/Icon';
import { HoverOnlyTooltip } from '#/components/layers/Tooltip';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import type { UploadViewStatus } from '#/records/documents/transfers/uploadView';
import { useCellActions } from './explorerCells';
import type { Upload } from './useUpload';

/**
 * Must name each status except 'succeeded', which has no badge; a status added to the type without
 * a look here fails to compile.
 */
const looks: Record<Exclude<UploadViewStatus, 'succeeded'>, { icon: IconComponent; ground: string }> = {
  pending: { icon: Clock, ground: 'bg-secondary-600' },
  uploading: { icon: ArrowUp, ground: 'bg-primary-600' },
  retrying: { icon: RotateCw, ground: 'bg-secondary-600' },
  paused: { icon: Pause, ground: 'bg-secondary-600' },
  failed: { icon: RotateCw, ground: 'bg-error-600' },
};

/** The state of a document's upload. On the device that uploads it, a press pauses, resumes or retries. */
export function UploadBadge({ document, upload }: { document: ExplorerDocument; upload: Upload }) {
  const actions = useCellActions();
  const { status, action, words = '' } = upload;
  // Also narrows the type of `status` to the keys of `looks`, without which the lookup below
  // wouldn't compile.
  if (status === 'succeeded') return null;
  const { icon, ground } = looks[status];
  // Shared by the image and the button, so that the badge looks the same when its action comes or
  // goes.
  const look = `size-7 items-center justify-center rounded-full shadow-sm ${ground}`;
  return (
    <HoverOnlyTooltip label={words}>
      {(tooltip) =>
        action === 'none' ? (
          <View {...tooltip} role="img" aria-label={words} className={look}>
            <TransferBadgeGlyph status={status} icon={icon} />
          </View>
        ) : (
          <Pressable
            {...tooltip}
            role="button"
            aria-label={words}
            hitSlop={8}
            onPress={() => actions.current.changeUpload(document, action)}
            testID="upload-badge"
            className={look}
          >
            <TransferBadgeGlyph status={status} icon={icon} />
          </Pressable>
        )
      }
    </HoverOnlyTooltip>
  );
}
