import { HOUR_MS } from '@quorvelane/domain/durations';
import { useQuery } from '@tanstack/react-query';
import { trpc } from '#/library/api/trpc';
import { useOrganization } from '#/library/user/organizationContext';

const FRESH_MS = HOUR_MS;

/** The clinic's current WhatsApp templates: those that name its number, or those that don't. */
export const usePreviewTemplates = (withContactInstruction: boolean) => {
  const { organizationId } = useOrganization();
  return useQuery({
    queryKey: ['reminder-preview-templates', organizationId, withContactInstruction],
    queryFn: () => trpc.appointmentReminders.previewTemplates.query({ organizationId, withContactInstruction }),
    staleTime: FRESH_MS,
    retry: 1,
  });
};
