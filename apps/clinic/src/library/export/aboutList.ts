import type { ExportPayload } from './ExportConfig';

/** The lines above an exported list: its title, its clinic and date, and the filters that are set. */
export const aboutList = ({ title, organizationName, exportDate, filterSummary }: ExportPayload) => [
  title,
  [organizationName, exportDate].filter(Boolean).join(' · '),
  ...filterSummary,
];
