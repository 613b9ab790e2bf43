import { AddPlaceholder } from '@/house/members/add-placeholder';

export default AddPlaceholder;
