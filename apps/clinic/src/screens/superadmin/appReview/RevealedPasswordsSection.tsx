/*
 * Lists a set's revealed passwords by slot, each with a button to copy it, under a warning. The
 * passwords do not come from the set itself but from `useRevealedPasswords`, which the notes and
 * the page's layout read too. That is why only the set's id is needed here.
 */
import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import EyeOff from 'lucide-react-native/icons/eye-off';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { CopyValueButton } from '#/components/CopyValueButton';
import { NoticeBox } from '#/components/NoticeBox';
import { RowGroup } from '#/components/RowGroup';
import { useNumberFormat } from '#/components/useNumberFormat';
import { Field } from '../users/UserFacts';
import { APP_REVIEW_COPY } from './appReviewTexts';
import { CodeText } from './CodeText';
import { forgetPasswords, useRevealedPasswords } from './revealedPasswords';

const copy = APP_REVIEW_COPY.set;

/** The set's passwords that the server has sent since the application was opened. */
export function RevealedPasswords({ set: { id } }: { set: Pick<AppReviewSet, 'id'> }) {
  const passwords = useRevealedPasswords(id);
  const { formatNumber } = useNumberFormat();
  // This return has to stay below the hooks, since React needs the same hooks to run at every
  // render, with or without passwords.
  if (passwords.size === 0) return null;
  // The map is spread into pairs of slot and password to be rendered, in the order in which they
  // were inserted. The button at the end calls `forgetPasswords` for the whole set; it is not a
  // switch that can show them again.
  return (
    <RowGroup title={copy.revealedTitle} testID="app-review-revealed">
      <NoticeBox tone="warning" icon={TriangleAlert} className="rounded-none px-4 py-2">
        {copy.revealedOnce}
      </NoticeBox>
      {[...passwords].map(([slot, password]) => (
        <Field
          key={slot}
          label={copy.slot(formatNumber(slot))}
          value={
            <>
              <CodeText testID={`app-review-password-${slot}`} style={{ fontWeight: 'bold' }}>
                {password}
              </CodeText>
              <View className="-me-2">
                <CopyValueButton value={password} label={copy.password} />
              </View>
            </>
          }
        />
      ))}
      <View className="flex-row px-4 py-2">
        <Button variant="outline" size="xs" testID="app-review-hide-passwords" onPress={() => forgetPasswords(id)}>
          <ButtonIcon as={EyeOff} />
          <ButtonText>{copy.hidePasswords}</ButtonText>
        </Button>
      </View>
    </RowGroup>
  );
}
