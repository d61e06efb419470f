/** Stands for a person without a picture. It is transparent, so that their first letter beneath it shows through. */
export const EMPTY_IMAGE = {
  uri: 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7',
};
