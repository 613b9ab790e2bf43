import { Meal } from '@/messages/meal/meal';

export default Meal;
