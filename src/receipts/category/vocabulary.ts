/**
 * The words by which a purchase tells what kind it was. All are in the form in which texts are searched: small letters
 * and digits with single blanks.
 */

export type ShopKind =
  | 'grocery'
  | 'liquor'
  | 'meal'
  | 'fuel'
  | 'hardware'
  | 'homewares'
  | 'electronics'
  | 'chemist'
  | 'clothing'
  | 'pet'
  | 'auto'
  | 'transport'
  | 'stay'
  | 'outing'
  | 'utility'
  | 'telco'
  | 'rent';

/** A kind of shop with its words; a shop of two kinds is told apart by what was bought. */
type Group = readonly [kinds: ShopKind | readonly [ShopKind, ShopKind], words: string];
export type Vocabulary = readonly { word: string; kinds: readonly ShopKind[] }[];

/** Shops and chains by name. */
export const STORE_KEYS: Vocabulary = longestFirst([
  [
    'grocery',
    `
coles, coles local, coles supermarkets, woolworths, woolies, woolworths metro, metro food store, aldi,
iga, supa iga, iga xpress, foodworks, foodland, harris farm, drakes, spudshed, romeo s, romeos, ritchies,
friendly grocer, farmer jacks, the fresh market, bakers delight, baker s delight`,
  ],
  [['grocery', 'homewares'], 'costco, costco wholesale'],
  [['grocery', 'fuel'], 'night owl, ezymart'],
  [
    'liquor',
    `
liquorland, dan murphys, dan murphy s, bws, beer wine spirits, first choice liquor, vintage cellars,
bottlemart, thirsty camel, cellarbrations, liquor legends, the bottle o, bottle o`,
  ],
  [
    ['fuel', 'grocery'],
    `
ampol, bp, shell, coles express, shell coles express, reddy express, viva energy, caltex, united
petroleum, puma energy, metro petroleum, liberty oil, mobil, speedway, 7 eleven, 7eleven, seven eleven`,
  ],
  [
    'meal',
    `
mcdonalds, mcdonald s, maccas, kfc, hungry jacks, hungry jack s, dominos, domino s, pizza hut, crust
pizza, pizza capers, guzman y gomez, gyg, subway, nandos, nando s, oporto, red rooster, zambrero, mad mex,
taco bell, grill d, grilld, betty s burgers, bettys burgers, lord of the fries, el jannah, schnitz, hog s
breath, sizzler, the pancake parlour, sushi hub, sushi sushi, roll d, boost juice, starbucks, gloria
jeans, gloria jean s, muffin break, michel s patisserie, chatime, gong cha, soul origin, jamaica blue, the
coffee club, coffee club, hudsons coffee, san churro, uber eats, menulog, doordash, deliveroo`,
  ],
  [
    'hardware',
    `
bunnings, bunnings warehouse, mitre 10, home hardware, total tools, sydney tools`,
  ],
  [['homewares', 'grocery'], 'kmart, big w, bigw, target, target australia, the reject shop, reject shop'],
  [
    'homewares',
    `
ikea, daiso, spotlight, adairs, bed bath n table, freedom furniture, fantastic furniture, amart furniture,
kitchen warehouse, howards storage world`,
  ],
  [
    'electronics',
    `
jb hi fi, jb hifi, jbhifi, harvey norman, the good guys, good guys, bing lee, officeworks, apple store`,
  ],
  [
    'chemist',
    `
chemist warehouse, priceline, priceline pharmacy, terry white, terrywhite chemmart, chemmart, amcal,
blooms the chemist, discount drug stores, national pharmacies, pharmacy 4 less, soul pattinson`,
  ],
  [
    'clothing',
    `
uniqlo, cotton on, rebel, rebel sport, anaconda, kathmandu, decathlon, macpac, bcf, myer, david jones,
zara, best less, country road, platypus, foot locker, the athlete s foot, glue store`,
  ],
  ['pet', 'petbarn, petstock, pet stock, pet circle'],
  ['auto', 'supercheap auto, repco, autobarn, autopro'],
  [
    'transport',
    `
uber, didi, 13cabs, 13 cabs, silver service, opal, myki, go card, translink, transperth, metro trains, nsw
trainlink, v line, greyhound, qantas, virgin australia, jetstar, rex airlines, regional express, hertz,
avis, europcar, budget car, budget rent a car, thrifty, sixt, east coast car rentals, linkt, citylink,
wilson parking, secure parking, care park, spirit of tasmania`,
  ],
  [
    'stay',
    `
airbnb, booking com, hilton, marriott, sheraton, westin, hyatt, accor, novotel, ibis, mercure, pullman,
sofitel, holiday inn, crowne plaza, intercontinental, quest apartments, meriton suites, oaks hotels,
travelodge, rydges, big4, big 4, discovery parks, nrma parks, yha, nomads, base backpackers`,
  ],
  [
    'outing',
    `
hoyts, event cinemas, village cinemas, reading cinemas, palace cinemas, dendy, taronga, luna park,
dreamworld, movie world, sea world, wet n wild, sea life, madame tussauds, sydney tower, ticketek,
ticketmaster, moshtix, timezone, strike bowling, holey moley, klook, viator, getyourguide`,
  ],
  [
    'utility',
    `
agl, origin energy, energyaustralia, energy australia, red energy, alinta, simply energy, powershop,
momentum energy, lumo energy, sydney water, yarra valley water, south east water, sa water, icon water`,
  ],
  [
    'telco',
    `
telstra, optus, vodafone, tpg, iinet, aussie broadband, belong, superloop, amaysim, boost mobile, felix
mobile, dodo, exetel, tangerine telecom, lebara, spintel, starlink`,
  ],
]);

/** Words for a sort of shop. */
export const SHOP_WORDS: Vocabulary = longestFirst([
  [
    'grocery',
    `
supermarket, supermarkets, butcher, butchery, butchers, greengrocer, grocer, grocery, fruit market, deli,
delicatessen`,
  ],
  ['liquor', 'liquor, liquors, cellars, bottle shop, bottleshop'],
  [
    'meal',
    `
cafe, caffe, coffee, espresso, restaurant, bistro, eatery, pizza, pizzeria, kebab, kebabs, sushi, ramen,
noodle bar, dumpling, dumplings, burger, burgers, takeaway, take away, tavern, pub, brewery, bar and
grill, thai, trattoria, yum cha`,
  ],
  ['fuel', 'petroleum, fuel, fuels, servo, service station'],
  ['hardware', 'hardware, timber, nursery, garden centre'],
  ['chemist', 'pharmacy, chemist'],
  [
    'transport',
    `
taxi, taxis, cabs, parking, car park, airlines, airways, car rental, car rentals`,
  ],
  [
    'stay',
    `
motel, resort, hostel, backpackers, caravan park, holiday park, serviced apartments`,
  ],
  ['outing', 'cinema, cinemas, aquarium, zoo, museum, gallery, theme park, bowling'],
]);

/** Words in the names of items. */
export const ITEM_WORDS: Vocabulary = inOrder([
  [
    'grocery',
    `
milk, bread, loaf, egg, eggs, butter, cheese, yoghurt, yogurt, cream, chicken, chkn, beef, mince, lamb,
pork, sausage, sausages, snags, bacon, ham, tuna, salmon, rice, pasta, spaghetti, flour, sugar, cereal,
oats, muesli, weet bix, weetbix, banana, bananas, apple, apples, orange, oranges, lemon, lemons, lime,
limes, grapes, mango, mangoes, pear, pears, strawberries, blueberries, berries, watermelon, avocado,
avocados, tomato, tomatoes, potato, potatoes, onion, onions, carrot, carrots, lettuce, broccoli, capsicum,
cucumber, spinach, mushroom, mushrooms, garlic, zucchini, pumpkin, celery, veg, vegetables, fruit, tofu,
honey, jam, vegemite, biscuits, chocolate, olive oil, canola, juice, soft drink, mineral water, spring
water, toilet paper, toilet tissue, paper towel, tissues, dishwashing, dishwasher, detergent, laundry, bin
bags, garbage bags, cling wrap, foil, nappies, shampoo, conditioner, toothpaste, deodorant, soap, kg, per
kg`,
  ],
  [
    'liquor',
    `
beer, beers, wine, wines, shiraz, cabernet, merlot, sauvignon, chardonnay, pinot, prosecco, vodka, gin,
whisky, whiskey, rum, bourbon, cider, lager, stubbies, slab`,
  ],
  [
    'meal',
    `
latte, cappuccino, flat white, long black, short black, espresso, macchiato, mocha, babyccino, chai latte,
burger, cheeseburger, big mac, nuggets, fries, meal, combo, kebab, burrito, schnitzel, parma, parmi, pad
thai, fried rice, dumplings, milkshake, thickshake, sundae, dine in, eat in, take away, takeaway, entree,
dessert, pizza, garlic bread`,
  ],
  [
    'fuel',
    `
unleaded, ulp, u91, u95, u98, e10, e85, diesel, premium diesel, pulp, vortex, v power, lpg, adblue,
petrol, fuel, pump, litres`,
  ],
  [
    'hardware',
    `
screw, screws, nail, nails, drill, paint, primer, timber, pine, hose, sealant, silicone, sandpaper,
ladder, hinge, hinges, bolt, bolts, bracket, brackets, potting mix, mulch, fertiliser, seedlings,
extension lead, power board, led globe, light globe, pvc, plasterboard`,
  ],
  [
    'transport',
    `
fare, toll, tolls, parking, taxi, airport transfer, flight, baggage, car hire, rental car`,
  ],
  ['stay', 'nights, accommodation, lodging, check in, check out, room charge, resort fee'],
  ['outing', 'admission, entry, ticket, tickets, adult ticket, child ticket, session, tour'],
]);

/** What people write about an expense. */
export const TEXT_PHRASES: Vocabulary = longestFirst([
  [
    'rent',
    `
rent, rental payment, room rent, weekly rent, fortnightly rent, monthly rent, bond, rental bond, real
estate, realty, property management, landlord`,
  ],
  [
    'utility',
    `
electricity, electric bill, power bill, energy bill, gas bill, water bill, water rates,
council rates, utilities, utility, utility bill, agl, origin, origin energy, energyaustralia, energy
australia, red energy, alinta`,
  ],
  [
    'telco',
    `
internet, nbn, wifi, wi fi, broadband, phone bill, phone plan, mobile bill, mobile plan, telstra, optus,
vodafone, tpg, iinet, aussie broadband, belong, superloop, starlink`,
  ],
  [
    'grocery',
    `
groceries, grocery, supermarket, weekly shop, food shop, woolies, woolworths, coles, aldi, iga`,
  ],
  [
    'meal',
    `
dinner, lunch, breakfast, brunch, takeaway, take away, restaurant, pizza, coffee, coffees, drinks, uber
eats, menulog, doordash, deliveroo`,
  ],
  [
    'transport',
    `
uber, didi, taxi, cab, train, bus, opal, myki, flight, flights, airfare, car hire, hire car, rent a car,
rental car, toll, tolls, parking, ferry, train ticket, train tickets, bus ticket, bus tickets, ferry ticket,
ferry tickets, plane ticket, plane tickets, flight tickets`,
  ],
  ['fuel', 'fuel, petrol, diesel, unleaded'],
  ['stay', 'accommodation, hotel, motel, hostel, airbnb'],
  // Whatever it is: a board, a film or a bike.
  ['outing', 'tickets, ticket, concert, movies, cinema, tour, rent a'],
  ['homewares', 'furniture, cleaning, cleaning supplies, cleaner, power bank'],
]);

/** Words that mean a bill only when nothing else is said. */
export const BILL_WORDS: Vocabulary = inOrder([
  ['utility', 'electric, power, gas, water'],
  ['telco', 'phone'],
]);

function inOrder(groups: readonly Group[]): Vocabulary {
  return groups.flatMap(([kinds, words]) =>
    words
      .trim()
      .split(/\s*,\s*/)
      .map((word) => ({
        word: word.replace(/\s+/g, ' '),
        kinds: typeof kinds === 'string' ? [kinds] : kinds,
      })),
  );
}

/** So that "uber eats" is found before "uber". */
function longestFirst(groups: readonly Group[]): Vocabulary {
  return [...inOrder(groups)].sort((a, b) => b.word.length - a.word.length);
}
