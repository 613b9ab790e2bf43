export * from './photo-picker-shared';
