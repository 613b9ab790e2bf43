export { TypedConfirm as default } from '@/shell/confirm';
