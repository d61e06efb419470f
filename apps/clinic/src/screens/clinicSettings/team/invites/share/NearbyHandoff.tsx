/*
 * Words the instructions that the user passes on to an invited person beside them. The sentence is
 * put together from shared fragments and ends in one of two ways: with the code in its countdown
 * ring, or with the email and phone to sign up with. The expiry and regeneration props matter only
 * in the first case.
 */
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { INVITED_START_LABEL } from '#/records/team/invitedStartLabel';
import { mergeClasses } from '#/utils/mergeClasses';
import { useContactText } from '../edit/useContactText';
import type { InviteRow } from '../inviteRow';
import { CodeCountdownRing } from './CodeCountdownRing';
import { CodeExpiryNote } from './CodeExpiryNote';
import type { CodeExpiry } from './computeCodeExpiry';
import { INVITER_COPY } from './inviterCopy';
import type { Invitee } from './useInvitee';

type Props = {
  invitee: Invitee;
  invite: Pick<InviteRow, 'invited_email' | 'invited_phone'>;
  formattedCode: string | null;
  expiry: CodeExpiry;
  isRegenerating: boolean;
  onRegenerate: () => void;
  regenerateFailure?: string;
  readerGender: ReaderGender;
};

/** Longer addresses get a smaller font: they would wrap on a phone. */
const LONG_ADDRESS = 26;

/**
 * Built from the shared label, so a change to that label reaches both sentences below.
 */
const START = `«${INVITED_START_LABEL}»`;

/** What to tell an invited person who is present: the code, or the address with which they must sign up. */
export function NearbyHandoff({
  invitee: { ref, g },
  invite,
  formattedCode,
  expiry,
  isRegenerating,
  onRegenerate,
  regenerateFailure,
  readerGender,
}: Props) {
  // Two genders meet in one sentence: `forReader` fits the verb to the user who reads it, while
  // `g` fits the later verbs to the invited person.
  const ask = `${forReader(INVITER_COPY.ask, readerGender)} ${ref}`;
  const create = `${ask} ${g('أن يُنشئ', 'أن تُنشئ')} حسابًا في التطبيق`;
  const choose = `ثم ${g('يختار', 'تختار')} ${START}`;
  // An empty string counts as no code, just like null, and leads to the addresses.
  if (formattedCode) {
    return (
      <View className="gap-5">
        <Text className="text-center">{`${create}، ${choose} ${g('ويُدخل', 'وتُدخل')} رمز الدعوة التالي:`}</Text>
        <CodeCountdownRing
          formattedCode={formattedCode}
          fractionLeft={expiry.fractionLeft}
          isExpired={expiry.isExpired}
          isRegenerating={isRegenerating}
          onRegenerate={onRegenerate}
        />
        <CodeExpiryNote expiry={expiry} regenerateFailure={regenerateFailure} readerGender={readerGender} />
      </View>
    );
  }
  return (
    <View className="gap-5">
      <Text className="text-center">
        {`${create} باستخدام ${wordingOf(invite)}، ${choose} ${g('وستظهر له', 'وستظهر لها')} الدعوة:`}
      </Text>
      <Addresses invite={invite} />
    </View>
  );
}

/**
 * Expects at least one address: with neither, it would fall through to the phone wording.
 * `InviteShareSurface` shows `NeedsContactNotice` for an invitation that has no code and no
 * address.
 */
const wordingOf = ({ invited_email, invited_phone }: Props['invite']) => {
  if (invited_email && invited_phone) return 'البريد الإلكتروني أو رقم الهاتف التالي';
  return invited_email ? 'البريد الإلكتروني التالي' : 'رقم الهاتف التالي';
};

/**
 * The email is shown as stored, while the phone goes through `contactText`; a missing one is
 * skipped. An address of 26 characters still gets the large font, and one of 27 gets the smaller.
 * The left-to-right direction keeps an address in its own order within the Arabic text.
 */
function Addresses({ invite }: Pick<Props, 'invite'>) {
  const contactText = useContactText();
  return (
    <View className="gap-2">
      {[invite.invited_email, contactText(invite, 'phone')].map(
        (address) =>
          address && (
            <Text
              key={address}
              selectable
              className={mergeClasses(
                'text-center font-num-bold',
                address.length > LONG_ADDRESS ? 'text-base' : 'text-xl',
              )}
              style={{ direction: 'ltr' }}
            >
              {address}
            </Text>
          ),
      )}
    </View>
  );
}
