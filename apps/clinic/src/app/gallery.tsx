export { GalleryRoute as default } from '../screens/gallery/GalleryRoute';
