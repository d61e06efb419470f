/*
 * Builds the menu in a set's header, with up to two entries: copying the review notes and deleting
 * the set. The layer that confirms the deletion wraps the menu and hands it the function that
 * opens the layer, so the layer is not part of the menu's content and does not vanish when the
 * menu closes. The caller decides `canRevoke`, for which `isRevocable` gives the part that depends
 * on the set's state.
 */
import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import Copy from 'lucide-react-native/icons/copy';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import Trash from 'lucide-react-native/icons/trash-2';
import { Button, ButtonIcon } from '#/components/Button';
import { copyAndTell } from '#/components/copyAndTell';
import { ActionEntries, type MenuAction } from '#/components/layers/ActionsMenu';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { APP_REVIEW_COPY, reviewNotes } from './appReviewTexts';
import { RevokeAppReviewSetLayer } from './RevokeAppReviewSetLayer';
import { useRevealedPasswords } from './revealedPasswords';

const { menu, copyNotes, notesCopied, notesNotCopied } = APP_REVIEW_COPY.set;

/** Whether a set can be deleted: not while the server works on it, unless that work is stuck. */
export const isRevocable = ({ status, stale }: AppReviewSet) => stale || status === 'succeeded' || status === 'failed';

/** The menu of a whole set: copying its notes, and deleting it. */
export function AppReviewSetMenu({ set, canRevoke }: { set: AppReviewSet; canRevoke: boolean }) {
  const { id, status, store, slots } = set;
  const passwords = useRevealedPasswords(id);

  // Copies the notes of the first slot only; the notes of a particular slot are copied with
  // `CopyNotesButton`. The password is included if it has been revealed, and otherwise passed as
  // null.
  const copyFirstNotes = () => {
    const [first] = slots;
    const notes = first ? reviewNotes(first, store, passwords.get(first.slot) ?? null) : '';
    void copyAndTell(notes, { id: 'review-notes-copied', done: notesCopied, failed: notesNotCopied });
  };
  // Both entries are conditional, so the list can be empty: the page leaves out the whole menu in
  // that case. `stepUp` names the same permission that the page checks before it sets `canRevoke`.
  const actionsFor = (revoke: () => void): MenuAction[] => [
    ...(status === 'succeeded' ? [{ id: 'notes', label: copyNotes, icon: Copy, onPress: copyFirstNotes }] : []),
    ...(canRevoke
      ? [
          {
            id: 'revoke',
            label: APP_REVIEW_COPY.revoke.action,
            icon: Trash,
            isDestructive: true,
            stepUp: { on: 'organizations', action: 'delete' } as const,
            onPress: revoke,
          },
        ]
      : []),
  ];
  return (
    <RevokeAppReviewSetLayer
      setId={id}
      trigger={({ onPress: revoke }) => (
        <ResponsiveMenu
          label={menu}
          placement="bottom right"
          offset={5}
          trigger={(trigger) => (
            <Button
              variant="outline"
              action="secondary"
              size="sm"
              aria-label={menu}
              testID="app-review-set-menu"
              className="w-9 px-0"
              {...trigger}
            >
              <ButtonIcon as={Ellipsis} />
            </Button>
          )}
        >
          <ActionEntries actions={actionsFor(revoke)} testID="app-review-menu" />
        </ResponsiveMenu>
      )}
    />
  );
}
