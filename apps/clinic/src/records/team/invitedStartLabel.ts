/** The way into a clinic for people who were invited. Messages to them quote it, so that they look for the same words. */
export const INVITED_START_LABEL = 'لدي دعوة للانضمام إلى عيادة';
