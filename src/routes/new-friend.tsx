import { NewFriend } from '@/friends/adding/new-friend';

export default NewFriend;
