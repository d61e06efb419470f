/*
 * Shows one slot of a review set as a group of rows, with its clinics in one column and its
 * accounts in the other. The columns stand side by side on wide screens and are stacked on narrow
 * ones. The state held here is the outcome of the last password change: RotatePasswordButton
 * reports it through setOutcome, and it appears as notices above the columns. Whether the slot's
 * password can still be shown comes from the revealed passwords, which this component only reads.
 */
import { currencyLongName } from '@quorvelane/domain/currencyNames';
import type {
  AppReviewClinic,
  AppReviewPersona,
  AppReviewSet,
  AppReviewSlot,
} from '@quorvelane/superadmin-db/appReview';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { CopyValueButton } from '#/components/CopyValueButton';
import { NoticeBox } from '#/components/NoticeBox';
import { RowGroup } from '#/components/RowGroup';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { mergeClasses } from '#/utils/mergeClasses';
import { labelOf } from '../labelOf';
import { APP_REVIEW_COPY, CLINIC_PURPOSE_LABELS, MARKET_LABELS, PERSONA_LABELS, rolesText } from './appReviewTexts';
import { CodeText } from './CodeText';
import { CopyNotesButton } from './CopyNotesButton';
import { RotatePasswordButton, type RotationOutcome } from './RotatePasswordButton';
import { useRevealedPasswords } from './revealedPasswords';

const copy = APP_REVIEW_COPY.set;
const small = 'text-typography-500 text-xs';

/**
 * canManage only decides whether the button for a new password is drawn. Copying the notes is
 * offered either way.
 */
type Props = { set: AppReviewSet; slot: AppReviewSlot; canManage: boolean };

/** One complete copy in a set: its clinics, and the accounts that work in them. */
export function SlotSection({ set, slot, canManage }: Props) {
  const { formatNumber } = useNumberFormat();
  // Kept here and not in the button, because the notices are drawn in the body of the group while
  // the button sits among its actions. Each slot has its own outcome, so a warning about slot 1
  // doesn't appear under slot 2.
  const [{ error, warnings }, setOutcome] = useState<RotationOutcome>({ error: null, warnings: [] });
  // Passwords are looked up by slot number, not by position in the list. When there is none for
  // this slot, a hint says that the notes will be copied without it.
  const hasPassword = useRevealedPasswords(set.id).has(slot.slot);
  // With an error this holds one message, with two warnings it holds two, and after a full success
  // it is empty and the notice area disappears. The text also serves as the React key, so the
  // messages of one outcome have to differ.
  const messages = [error, ...warnings].filter((message) => message !== null);
  return (
    <RowGroup
      title={copy.slot(formatNumber(slot.slot))}
      testID={`app-review-slot-${slot.slot}`}
      actions={
        <>
          <CopyNotesButton set={set} slot={slot} />
          {canManage && <RotatePasswordButton setId={set.id} slot={slot.slot} onOutcome={setOutcome} />}
        </>
      }
    >
      {messages.length > 0 && (
        <View testID={`app-review-rotate-outcome-${slot.slot}`} className="gap-2 p-3">
          {messages.map((message) => (
            <NoticeBox
              key={message}
              role="alert"
              tone={error ? 'error' : 'warning'}
              icon={error ? CircleAlert : TriangleAlert}
            >
              {message}
            </NoticeBox>
          ))}
        </View>
      )}
      {!hasPassword && <Text className={`${small} px-4 py-2`}>{copy.notesNeedPassword}</Text>}
      <View className="md:flex-row">
        <Column title={copy.clinics}>
          {slot.organizations.map((clinic) => (
            <ClinicRow key={clinic.id} clinic={clinic} slot={slot.slot} />
          ))}
        </Column>
        <Column title={copy.accounts} className="border-outline-100 border-t md:border-s md:border-t-0">
          {slot.personas.map((persona) => (
            <AccountRow key={persona.key} persona={persona} slot={slot.slot} />
          ))}
        </Column>
      </View>
    </RowGroup>
  );
}

/**
 * children is an array and not any ReactNode, because Column wraps each row itself. A caller has
 * to pass the result of a map, as a single element would not type-check.
 */
type ColumnProps = { title: string; className?: string; children: ReactNode[] };

/**
 * Draws the line between rows on top of each row but the first, so a column neither starts nor
 * ends with one. The index is a good enough key here because the rows keep no state that could
 * move to a neighbour.
 */
const Column = ({ title, className, children }: ColumnProps) => (
  <View className={mergeClasses('pb-2 md:min-w-0 md:flex-1', className)}>
    <Text role="heading" className="px-4 pt-3 pb-1 font-semibold text-sm text-typography-700">
      {title}
    </Text>
    {children.map((row, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
      <View key={index} className={mergeClasses('px-4 py-2', index > 0 && 'border-outline-100 border-t')}>
        {row}
      </View>
    ))}
  </View>
);

/**
 * The badge holds the clinic's key, which also selects the description of its purpose. A key
 * without a label falls back to the purpose that came with the data.
 */
function ClinicRow({ clinic, slot }: { clinic: AppReviewClinic; slot: number }) {
  const { locale } = useLocale();
  const { key, name, exists, deletionScheduledFor, city, market, currency, purpose } = clinic;
  // A deleted clinic is shown as deleted even if a deletion date is still set. An existing clinic
  // with a date gets the scheduled badge, and one without a date gives a falsy value, so no badge
  // is drawn.
  const trouble = exists ? deletionScheduledFor && copy.clinicScheduled : copy.clinicDeleted;
  return (
    <View testID={`app-review-clinic-${slot}-${key}`} className="flex-row items-start gap-3">
      <Badge tone="neutral">{key}</Badge>
      <View className="min-w-0 flex-1">
        <View className="min-h-6 flex-row flex-wrap items-center gap-x-2">
          <Text className="font-medium text-sm">{name}</Text>
          {trouble && <Badge tone="warning">{trouble}</Badge>}
        </View>
        <Text className={small}>
          {[
            `${city}، ${labelOf(MARKET_LABELS, market)}`,
            currencyLongName(currency, locale),
            CLINIC_PURPOSE_LABELS[key] ?? purpose,
          ].join(' · ')}
        </Text>
      </View>
    </View>
  );
}

/**
 * The email is shown as text and is also the value of the copy button, so an operator can take it
 * without the rest of the notes.
 */
function AccountRow({ persona, slot }: { persona: AppReviewPersona; slot: number }) {
  const shortDate = useShortDate();
  const { formatNumber } = useNumberFormat();
  const { key, name, email, memberships, exists, lastSignInAt } = persona;
  // The order of the checks matters: an account that no longer exists is called deleted even if it
  // has a last sign-in. An existing one shows that time, or that nobody has signed in yet. An
  // account without memberships has an empty roles text, which is filtered out below so that the
  // line doesn't start with a separator.
  const signIn = !exists
    ? copy.accountDeleted
    : lastSignInAt
      ? `${copy.lastSignIn} ${shortDate(lastSignInAt, { withTime: true })}`
      : copy.neverSignedIn;
  return (
    <View testID={`app-review-account-${slot}-${key}`} className="flex-row items-center gap-3">
      <View className="min-w-0 flex-1 items-start">
        <Text className="font-medium text-sm">{`${labelOf(PERSONA_LABELS, key)}: ${name}`}</Text>
        <CodeText testID={`app-review-email-${slot}-${key}`} className="font-sans text-typography-700 text-xs">
          {email}
        </CodeText>
        <Text className={small}>{[rolesText(memberships, formatNumber), signIn].filter(Boolean).join(' · ')}</Text>
      </View>
      <CopyValueButton value={email} label={email} />
    </View>
  );
}
