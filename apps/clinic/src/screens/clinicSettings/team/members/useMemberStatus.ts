/*
 * Works out whether a member counts as disabled and carries out the change in two steps, a
 * question and then a call to the server. Before asking to disable, it gathers what the member
 * leaves behind and how many invitations will close, and puts both into the message. The number of
 * visits travels on to the change, which uses it to decide on a toast. `isChanging` covers both
 * the gathering and the call, but not the time in which the question is open.
 */
import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useConfirmAction, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { showToast } from '#/components/toast';
import { trpc } from '#/library/api/trpc';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { withDeadline } from '#/library/session/deadlines';
import { disableMemberInvitesNote } from './disableMemberInvitesNote';
import { countPendingInvites, invitesClosedByDisabling } from './invitesClosedByDisabling';
import type { ReadMemberRemains } from './useMemberRemains';

const logger = createLogger('TeamMembers');

/** How long the question waits for the number of invitations in it. */
const COUNT_TIMEOUT_MS = 2000;

/** Longer than usual, since the toast has a button. */
const TOAST_MS = 10_000;

type Member = {
  id: string;
  organization_id: string | null;
  user_id: string | null;
  disabled_at: string | null;
  updated_at: string | null;
};

/** Whether a member is disabled, and functions that change it after a question. `name` comes in quotation marks. */
export const useMemberStatus = (
  { id, organization_id, user_id, disabled_at, updated_at }: Member,
  name: string,
  readRemains: ReadMemberRemains,
) => {
  const { db } = useSystem();
  const { locale } = useLocale();
  const confirm = useConfirmAction();
  const confirmDestructive = useConfirmDestructiveAction();
  const { push } = useRouter();
  const [isChanging, setIsChanging] = useState(false);
  // The status that the server has accepted is shown until the changed row is synced.
  const [accepted, setAccepted] = useState<{ isDisabled: boolean; before: string | null }>();
  // The accepted status holds only as long as `updated_at` is what it was before the change. Once
  // a sync brings another value, the row decides again, so a later change by somebody else isn't
  // hidden.
  const isDisabled = accepted && accepted.before === updated_at ? accepted.isDisabled : disabled_at !== null;
  const organizationId = organization_id ?? '';
  const userId = user_id ?? '';

  // Enabling leaves `visitCount` at 0 and so never shows the toast about visits.
  const change = async (disabled: boolean, visitCount = 0) => {
    setIsChanging(true);
    try {
      await trpc.teamMembers.setMemberDisabled.mutate({ organizationId, membershipId: id, disabled });
      setAccepted({ isDisabled: disabled, before: updated_at });
      if (visitCount > 0) {
        showToast({
          id: `member-status-${id}`,
          text: `عُطِّل ${name}. تنتظر مواعيده القادمة من يتولّاها.`,
          action: { label: 'إظهار', onPress: () => push(`/appointments?doctor=${id}` as Href) },
          durationMs: TOAST_MS,
        });
      }
    } catch (error) {
      logger.error(disabled ? 'Failed to disable member' : 'Failed to enable member', error);
      const outcome = disabled ? `لم يُعطَّل ${name}` : `لم يُفعَّل ${name}`;
      showToast({ id: `member-status-${id}`, text: explainFailure(error, outcome), tone: 'error' });
    }
    // Reached after a failure too, because the catch doesn't rethrow; otherwise the member would
    // stay locked.
    setIsChanging(false);
  };

  const askToDisable = async () => {
    // The question may take a while, in which people would press again.
    if (isChanging) return;
    setIsChanging(true);
    // Started before the invitations are awaited, so that the two run side by side.
    const remains = readRemains(id);
    const invites = await invitesClosedByDisabling({
      fromServer: async () => {
        // If this rejects, `fromDevice` is asked, and if that fails as well the count is 0. A
        // failed count never prevents the question.
        const answer = trpc.invite.pendingCountForMember.query({ organizationId, userId });
        return (await withDeadline(answer, COUNT_TIMEOUT_MS, 'Counting invitations')).count;
      },
      fromDevice: () => countPendingInvites(db, { organizationId, userId, now: new Date() }),
    });
    const { visitCount, note: remainsNote } = await remains;
    // Cleared before the question, since a cancelled question reports nothing back that could
    // clear it.
    setIsChanging(false);
    const action = `تعطيل ${name}`;
    const note = disableMemberInvitesNote(invites, locale);
    confirmDestructive({
      title: action,
      message: `لن يتمكن ${name} من تسجيل الدخول إلى العيادة أو رؤية أي بيانات بعد التعطيل.${remainsNote}${note}`,
      deletesNothing: true,
      destructiveActionLabel: action,
      onDestructiveActionPress: () => void change(true, visitCount),
    });
  };

  const askToEnable = () => {
    const action = `تفعيل ${name}`;
    confirm({
      title: action,
      message: `سيتمكن ${name} من تسجيل الدخول مرة أخرى ورؤية البيانات المسموح بها للأدوار المخصصة له.`,
      actionLabel: action,
      onActionPress: () => void change(false),
    });
  };

  return { isDisabled, isChanging, askToDisable, askToEnable };
};
