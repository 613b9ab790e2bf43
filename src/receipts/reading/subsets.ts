/** All subsets, the smaller ones first. */
export function subsetsBySize<Member>(members: readonly Member[]): Member[][] {
  const subsets = Array.from({ length: 2 ** members.length }, (_, mask) =>
    members.filter((_member, bit) => mask & (1 << bit)),
  );
  return subsets.sort((a, b) => a.length - b.length);
}
