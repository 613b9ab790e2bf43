import { Profile } from '@/account/profile/profile';

export default Profile;
