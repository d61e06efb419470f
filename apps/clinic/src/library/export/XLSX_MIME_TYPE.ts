/**
 * The media type of Office Open XML workbooks, files ending in .xlsx.
 */
export const XLSX_MIME_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
