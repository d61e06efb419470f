/*
 * Asks for a ban decision on the accounts under review and lets the operator add related accounts
 * to it. BanDecisionLayer collects the decision and calls send, which submits it with the target's
 * accounts and the ticked ones in one request. The warning text is rebuilt as boxes are ticked, so
 * it states the number that would be sent. onDecided runs last, once the result has passed
 * demandAny.
 */
import { isolate } from '@quorvelane/domain/arabic';
import type { SiblingAccount } from '@quorvelane/superadmin-db/signUpReviews';
import { useState } from 'react';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { Text } from '#/components/Text';
import { BanDecisionLayer } from '../bans/BanDecisionLayer';
import { DECIDE, type DecisionProps, demandAny } from './decisions';
import { useBanFromSignupReview } from './reviewData';
import { accountName } from './reviewTexts';

type Props = DecisionProps & {
  /** Related accounts. Only those that are ticked are banned, too: they may be colleagues who share a connection. */
  siblings?: readonly SiblingAccount[];
};

/** Bans accounts with the clinics that they own or opened. */
export function BanFromReviewLayer({ target, siblings = [], onDecided, ...layer }: Props) {
  const { mutateAsync } = useBanFromSignupReview();
  // Starts empty, so no related account is banned unless someone chooses it. The checkboxes derive
  // the next list from the previous one, which keeps quick successive ticks from overwriting each
  // other.
  const [ticked, setTicked] = useState<readonly string[]>([]);
  // The target's own accounts are always included and can't be unticked here.
  const userIds = [...target.userIds, ...ticked];
  // One target with two ticked accounts gives 3 and adds a sentence with that number. For a single
  // account the sentence is left out, and the consequences stand alone.
  const count = userIds.length > 1 ? `سيُحظر ${userIds.length} حسابًا. ` : '';
  return (
    <BanDecisionLayer
      {...layer}
      title={`حظر ${isolate(target.label)}`}
      consequences={`${count}سيفقد أصحاب هذه الحسابات الوصول فورًا، وستُنهى جلساتهم على كل الأجهزة، وستُحظر كل العيادات التي يملكونها أو أنشأوها.`}
      consequencesTestID="ban-review-consequences"
      reasonPrefix="review-ban-reason"
      likelyReason="automation_or_bot"
      note={{
        label: 'ملاحظة داخلية',
        helperText: 'لن يراها المستخدم. اكتب ما يكفي ليفهم زميلٌ لاحقًا سبب هذا القرار.',
        placeholder: 'مثال: ١٢ حسابًا من نفس العنوان خلال ساعة، بأسماء عيادات عشوائية',
        isOptional: true,
        testID: 'ban-review-note',
      }}
      submitLabel="حظر"
      permission={DECIDE}
      stepUpReason="لحظر حساب من قائمة المراجعة"
      failure="تعذّر حظر الحساب"
      send={async (decision) => {
        const { banned, failed } = await mutateAsync({ userIds, ...decision });
        // A request that succeeds can still report accounts that failed, so the result is examined
        // before the decision is announced. If this throws, onDecided isn't called.
        demandAny(banned, failed);
        onDecided();
      }}
    >
      {siblings.length > 0 && (
        <View className="mb-4">
          <Text className="font-medium text-sm">حظر حسابات مرتبطة أيضًا</Text>
          <Text className="text-typography-500 text-xs">
            قد تكون لزملاء يعملون من المكان نفسه. لا يُحظر منها إلا ما يُختار هنا.
          </Text>
          {siblings.map((sibling) => (
            <Checkbox
              key={sibling.userId}
              label={isolate(accountName(sibling, sibling.userId))}
              isChecked={ticked.includes(sibling.userId)}
              onChange={(isTicked) =>
                setTicked((before) =>
                  isTicked ? [...before, sibling.userId] : before.filter((userId) => userId !== sibling.userId),
                )
              }
              testID={`ban-sibling-${sibling.userId}`}
            />
          ))}
        </View>
      )}
    </BanDecisionLayer>
  );
}
