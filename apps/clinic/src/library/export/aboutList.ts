import type { ExportPayload } from './ExportConfig';

/** What a file says of its list: whose it is, from when, and what it was narrowed to. */
export const aboutList = ({ title, organizationName, exportDate, filterSummary }: ExportPayload) => [
  title,
  [organizationName, exportDate].filter(Boolean).join(' · '),
  ...filterSummary,
];
