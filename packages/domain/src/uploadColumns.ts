/** How the upload of a file stands. The device that sends it writes this to the file and its document. */
export const STATUS_COLUMNS = ['upload_status', 'upload_error', 'num_retries', 'size_bytes'] as const;

/** The columns of a document that the uploading device writes by itself, without anybody changing anything. */
export const UPLOAD_COLUMNS = [
  ...STATUS_COLUMNS,
  'upload_progress_percentage',
  'thumbnail_base64',
  'thumbnail_mime_type',
  'thumbnail_width',
  'thumbnail_height',
  'thumbnail_generation_status',
] as const;
