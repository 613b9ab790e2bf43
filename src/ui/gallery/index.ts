export { Gallery, type GallerySection, gallerySections } from './gallery';
