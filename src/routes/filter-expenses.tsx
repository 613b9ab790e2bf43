import { FilterExpenses } from '@/expense-detail/filter/filter-expenses';

export default FilterExpenses;
