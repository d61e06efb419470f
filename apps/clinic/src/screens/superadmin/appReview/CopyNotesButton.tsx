/*
 * Offers a button that copies the review notes of one slot and briefly confirms it with another
 * icon and text.
 */
import type { AppReviewSet, AppReviewSlot } from '@quorvelane/superadmin-db/appReview';
import Check from 'lucide-react-native/icons/check';
import Copy from 'lucide-react-native/icons/copy';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useCopyable } from '#/components/useCopyable';
import { APP_REVIEW_COPY, reviewNotes } from './appReviewTexts';
import { useRevealedPasswords } from './revealedPasswords';

const { copyNotes, notesCopied } = APP_REVIEW_COPY.set;

/** Copies one slot's notes for the store's reviewers. */
export function CopyNotesButton({ set: { id, store }, slot }: { set: AppReviewSet; slot: AppReviewSlot }) {
  // Passwords are kept by slot. One that is not revealed becomes null, and the notes are then
  // built without it; once it is revealed, the next render builds them anew.
  const password = useRevealedPasswords(id).get(slot.slot) ?? null;
  const { onPress, hasJustBeenCopied } = useCopyable(reviewNotes(slot, store, password));
  return (
    <Button variant="outline" size="xs" onPress={onPress} testID={`app-review-copy-notes-${slot.slot}`}>
      <ButtonIcon as={hasJustBeenCopied ? Check : Copy} />
      <ButtonText>{hasJustBeenCopied ? notesCopied : copyNotes}</ButtonText>
    </Button>
  );
}
