/*
 * Builds what the inviter sends: a link, and a message of an optional greeting, the invitation and
 * two steps. A code takes precedence over a contact, and without either the result is an empty
 * "legacy" target. The wording follows the invited person's gender, and the link follows their
 * device if a handoff is given. Nothing is sent or stored here.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { formatInviteCode } from '#/records/team/formatInviteCode';
import { addressAs, formForGender, honorificFrom, normalizeGender } from '#/records/team/honorifics';
import { INVITED_START_LABEL } from '#/records/team/invitedStartLabel';
import type { InviteRow } from '../inviteRow';

/** How the invited person joins: by a code, or by the invited e-mail address or phone number. "legacy" has neither. */
export type InviteShareKind = 'code' | 'contact' | 'legacy';

/**
 * `formattedCode` and `contactLabel` exclude each other: one is set for "code", the other for
 * "contact", and neither for "legacy".
 */
export type InviteShareTarget = {
  kind: InviteShareKind;
  url: string;
  message: string;
  formattedCode: string | null;
  contactLabel: string | null;
};

/** The invited person's device, and where they find the application for it. */
export type InviteHandoff = { device: 'mobile' | 'computer'; downloadUrl?: string; appUrl?: string };

type Invited = Pick<
  InviteRow,
  'code' | 'invited_email' | 'invited_phone' | 'invited_name' | 'invited_title' | 'invited_gender'
>;

/** The link and the message that share an invitation. `invite` must have its code, which the synced row lacks. */
export const resolveInviteShareTarget = (
  invite: Invited,
  appBaseUrl: string,
  handoff?: InviteHandoff,
): InviteShareTarget => {
  // `||` and not `??`, so that an empty e-mail address also gives way to the phone number. That is
  // stored without its plus sign: 963944111222 becomes +963944111222.
  const contact = invite.invited_email || (invite.invited_phone && `+${invite.invited_phone}`);
  const formattedCode = invite.code ? formatInviteCode(invite.code) : null;
  if (!formattedCode && !contact) {
    return { kind: 'legacy', url: '', message: '', formattedCode: null, contactLabel: null };
  }
  const contactLabel = !formattedCode && contact ? isolateLtr(contact) : null;

  const gender = normalizeGender(invite.invited_gender);
  const g = (masculine: string, feminine: string) => formForGender(gender, masculine, feminine);
  const inviteUrl = `${appBaseUrl}/invite`;
  // A phone without a download page gets the invitation link, not the web application, because the
  // fallback skips `appUrl` for mobile devices.
  const url = (handoff?.device === 'mobile' ? handoff.downloadUrl : handoff?.appUrl) || inviteUrl;

  const name = invite.invited_name?.trim();
  // Stays undefined or empty without a usable name, and is then filtered out below.
  const greeting = name && `مرحبًا ${addressAs(name, honorificFrom(invite.invited_title, invite.invited_gender))}،`;

  const chosen = `«${INVITED_START_LABEL}»`;
  const create = g('أنشئ', 'أنشئي');
  // This text and findInvite are both built in every case, and the one that doesn't apply contains
  // the word "null". Use each only behind the matching check of `formattedCode`.
  const enterCode = `${chosen} ${g('وأدخل', 'وأدخلي')} رمز الدعوة: ${formattedCode}`;
  const findInvite =
    `ثم ${create} حسابًا باستخدام ${contactLabel}، ${g('واختر', 'واختاري')} ${chosen} ` +
    `${g('وستجد', 'وستجدين')} الدعوة بانتظارك.`;
  const open = g('افتح', 'افتحي');

  // With a handoff the first step gets the application and the second creates the account. Without
  // one, the code variant creates the account in the first step, while the contact variant leaves
  // it to findInvite, which must name the invited address.
  const steps = handoff
    ? [
        `${handoff.device === 'mobile' ? g('حمّل', 'حمّلي') : open} التطبيق من هنا: ${url}`,
        formattedCode ? `ثم ${create} حسابًا، ${g('واختر', 'واختاري')} ${enterCode}` : findInvite,
      ]
    : formattedCode
      ? [`${open} الرابط ${g('وأنشئ', 'وأنشئي')} حسابًا: ${inviteUrl}`, `ثم ${g('اختر', 'اختاري')} ${enterCode}`]
      : [`${open} الرابط: ${inviteUrl}`, findInvite];

  // Filtering before the join removes a missing greeting together with its line break, so the
  // message doesn't start with an empty line.
  const lines = [greeting, 'أدعوك للانضمام إلى فريقي الطبي في تطبيق كورفيلان.', ...steps];
  return {
    kind: formattedCode ? 'code' : 'contact',
    url,
    message: lines.filter(Boolean).join('\n'),
    formattedCode,
    contactLabel,
  };
};
