/*
 * Adapts the general sharing hook to invitations by giving it the Arabic labels and a tracking
 * callback for each way of sending.
 */
import { useTracking } from '#/library/tracking/useTracking';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import type { InviteShareTarget } from './resolveInviteShareTarget';
import { type ShareMessageLabels, useShareMessageActions } from './useShareMessageActions';

/**
 * `whatsappFailed` is left out because its wording depends on the reader's gender, which is known
 * only inside the hook.
 */
const labels: Omit<ShareMessageLabels, 'whatsappFailed'> = {
  share: { short: 'مشاركة', long: 'مشاركة الدعوة' },
  whatsapp: { short: 'واتساب', long: 'المشاركة عبر واتساب' },
  copy: { short: 'نسخ', long: 'نسخ نص الدعوة', done: 'نُسِخَت الدعوة!' },
  shareFailed: 'لم نستطع مشاركة الدعوة.',
};
const WHATSAPP_FAILED = gendered(
  'لم نستطع فتح تطبيق واتساب. تأكد من تثبيته على الجهاز.',
  'لم نستطع فتح تطبيق واتساب. تأكدي من تثبيته على الجهاز.',
);

type Options = Pick<InviteShareTarget, 'message' | 'url' | 'kind'> & { inviteId?: string | null };

/** The ways to send an invitation's message, which are also tracked. */
export const useInviteShareActions = ({ message, url, inviteId, kind }: Options) => {
  const { trackEvent } = useTracking();
  const gender = useReaderGender();
  // Returns a callback instead of tracking at once, so the event is sent only when the sharing
  // hook calls it after a success.
  const report = (event: string) => () => {
    // With a null, missing or empty id the message can still be shared, but nothing is tracked.
    if (inviteId) trackEvent(event, { inviteId, kind });
  };
  return useShareMessageActions({
    message,
    url,
    labels: { ...labels, whatsappFailed: forReader(WHATSAPP_FAILED, gender) },
    onShared: report('team:invite_shared'),
    onSharedWhatsApp: report('team:invite_shared_whatsapp'),
    onCopied: report('team:invite_copied'),
  });
};
