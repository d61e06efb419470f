/*
 * Opens one account's review and lets an operator who may decide ban or clear it while it is
 * pending. The card is fetched by user id, and its state picks what the body shows: details,
 * loading, no connection or failure. A press in the footer only sets which decision layer is open
 * above the card. Cancelling that layer returns to the card, whereas a completed decision closes
 * the card too.
 */
import Ban from 'lucide-react-native/icons/ban';
import Check from 'lucide-react-native/icons/check';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { LoadingState } from '#/components/LoadingState';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { NoAnswerState } from '../frame/NoAnswerState';
import { BanFromReviewLayer } from './BanFromReviewLayer';
import { CardBody } from './CardBody';
import { ClearReviewLayer } from './ClearReviewLayer';
import { DECIDE } from './decisions';
import { useSignupReviewCard } from './reviewData';

const failed = stateIcon(CircleAlert);
const FAILED = 'تعذّر تحميل المراجعة';

type Props = { userId: string; title: string; isOpen: boolean; onClose: () => void };

/** What is known of a new account, and the decision on it. */
export function ReviewCardLayer({ userId, title, isOpen, onClose }: Props) {
  // A null id disables the query, so a closed card loads nothing.
  const query = useSignupReviewCard(isOpen ? userId : null);
  // The permission alone isn't enough for the buttons: the footer also demands a loaded card whose
  // status is `pending`, so a decided review can only be read.
  const canDecide = usePlatformCan()(DECIDE);
  const [decision, setDecision] = useState<'ban' | 'clear'>();
  const { data: card } = query;
  // Shared by both decision layers. The target is this one account; siblings go to the ban layer
  // separately.
  const layer = {
    target: { userIds: [userId], label: title },
    isOpen: true,
    // Closes the decision layer alone, while `onDecided` below closes the whole card.
    onClose: () => setDecision(undefined),
    onDecided: onClose,
  };
  // Loaded data comes first in the body, so a failed refetch doesn't replace a card that is
  // already shown. A paused fetch isn't `isLoading` in TanStack Query, hence its own branch; what
  // remains is a request that ended without a card.
  return (
    <ResponsiveLayer
      title={title}
      isOpen={isOpen}
      onClose={onClose}
      footer={
        canDecide &&
        card?.status === 'pending' && (
          <View className="flex-1 flex-row flex-wrap justify-between gap-2">
            <Button variant="outline" action="negative" onPress={() => setDecision('ban')} testID="review-ban">
              <ButtonIcon as={Ban} />
              <ButtonText>حظر</ButtonText>
              <StepUpButtonIcon permission={DECIDE} iconComponent={ButtonIcon} />
            </Button>
            <Button variant="outline" onPress={() => setDecision('clear')} testID="review-clear">
              <ButtonIcon as={Check} />
              <ButtonText>ليس سبام</ButtonText>
              <StepUpButtonIcon permission={DECIDE} iconComponent={ButtonIcon} />
            </Button>
          </View>
        )
      }
      testID="signup-review-card"
    >
      {card ? (
        <CardBody card={card} userId={userId} />
      ) : query.isLoading ? (
        <LoadingState />
      ) : query.fetchStatus === 'paused' ? (
        <NoAnswerState query={query} title={FAILED} />
      ) : (
        <View className="items-center p-6">
          <NonIdealState
            variant="compact"
            icon={failed}
            title={FAILED}
            subtitle="ربما بتّ في هذه المراجعة زميلٌ قبل قليل"
          />
        </View>
      )}
      {decision === 'ban' && <BanFromReviewLayer {...layer} siblings={card?.siblings} />}
      {decision === 'clear' && <ClearReviewLayer {...layer} />}
    </ResponsiveLayer>
  );
}
