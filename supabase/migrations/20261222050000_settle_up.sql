-- One settled period of a group. The open period has no row.
create table public.settlements (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  start_date date,
  end_date date,
  month date, -- never set; the app reads it where `end_date` is missing
  status text not null default 'open' check (status in ('open', 'closed')), -- open = waiting on payments
  created_at timestamptz not null default now(),
  cut_by uuid,
  closed_at timestamptz
);
create unique index settlements_one_open on public.settlements (house_id) where status = 'open';
create index on public.settlements (house_id, end_date desc);
create index on public.settlements (house_id, created_at desc, id desc);

alter table public.settlements enable row level security;
grant select on public.settlements to authenticated;
create policy "members read" on public.settlements for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));

alter table public.expenses add foreign key (settlement_id) references public.settlements;

-- One payment that a settlement asks for.
create table public.settlement_transfers (
  id uuid primary key default gen_random_uuid(),
  settlement_id uuid not null references public.settlements on delete cascade,
  from_user uuid not null,
  to_user uuid not null,
  amount numeric(12,2) not null check (amount > 0),
  status text not null default 'pending' check (status in ('pending', 'paid', 'received', 'iou')),
  paid_at timestamptz,
  paid_by uuid, -- who marked it, which need not be the payer
  received_at timestamptz,
  flagged_at timestamptz, -- the receiver says that it has not arrived
  flagged_by uuid,
  refused_at timestamptz, -- the receiver wants no IOU
  iou_at timestamptz,
  paid_amount_cents bigint, -- all parts paid so far
  iou_cents bigint,
  nudged_at timestamptz,
  nudged_by uuid,
  house_id uuid not null,
  check (from_user <> to_user)
);
create index on public.settlement_transfers (settlement_id);
create index on public.settlement_transfers (house_id) where status = 'pending';
create index on public.settlement_transfers (from_user);
create index on public.settlement_transfers (to_user);

alter table public.settlement_transfers enable row level security;
grant select, update (status) on public.settlement_transfers to authenticated;
create policy "members read" on public.settlement_transfers for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
create policy "members mark" on public.settlement_transfers for update to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));

-- One row per settle-up that was taken back.
create table public.settlement_reopens (
  id uuid primary key default gen_random_uuid(),
  house_id uuid not null references public.houses on delete cascade,
  reopened_at timestamptz not null default now(),
  reopened_by uuid not null,
  paid_cleared integer not null,
  expenses integer not null,
  start_date date,
  end_date date
);
create index on public.settlement_reopens (house_id, reopened_at desc);

alter table public.settlement_reopens enable row level security;
grant select on public.settlement_reopens to authenticated;
create policy "members read" on public.settlement_reopens for select to authenticated
  using (house_id = any ((select private.my_group_ids())::uuid[]));
