/**
 * The label of the button by which invited people join a clinic. Invitations quote it, so both must have the same text.
 */
export const INVITED_START_LABEL = 'لدي دعوة للانضمام إلى عيادة';
