import { Check, Package } from 'lucide-react';
import { useMemo, useState } from 'react';
import { useLang } from '../../i18n/language';
import { Loaded } from '../../office/Loaded';
import { Button } from '../../ui/Button';
import { DataTable } from '../../ui/DataTable';
import { SearchField } from '../../ui/SearchField';
import { categoryLabel } from '../products/CategoryField';
import { matching, useEditing } from './editing';
import type { OfferedGroup } from './kinds';

export function LinkedProductsPanel({ group }: { group: OfferedGroup }) {
  const { t } = useLang();
  const { write, isBusy, products } = useEditing();
  const [open, setOpen] = useState(false);
  const [search, setSearch] = useState('');
  const [changed, setChanged] = useState<Set<string>>();
  const ticked = changed ?? new Set(group.product_ids);
  const rows = useMemo(() => (open ? matching(products.data, search) : []), [open, products.data, search]);
  const path = `modifiers/${group.id}/products`;

  async function save() {
    const body = { product_ids: [...ticked] };
    if (
      !(await write('put', path, {
        body,
        done: t('Linked products saved.'),
        failure: t('Could not save the setting.'),
      }))
    )
      return;
    setOpen(false);
    setChanged(undefined);
  }

  return (
    <>
      <Button
        kind="quiet"
        icon={Package}
        className="justify-self-start"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {t('Linked products')} ({group.product_ids.length})
      </Button>
      {open && (
        <Loaded of={products} failure={t('Could not load options.')}>
          {() => (
            <>
              <div className="flex items-center gap-2">
                <SearchField
                  value={search}
                  onSearch={setSearch}
                  placeholder={t('Search products…')}
                  className="min-w-0 flex-1"
                />
                <Button kind={changed && 'primary'} icon={Check} busy={isBusy(`put ${path}`)} onClick={save}>
                  {t('Save')}
                </Button>
              </div>
              <DataTable
                label={t('Linked products')}
                rows={rows}
                rowKey={({ id }) => id}
                rowLabel={({ name }) => name}
                columns={[
                  { key: 'name', header: t('Product'), wide: true, cell: ({ name }) => <bdi>{name}</bdi> },
                  {
                    key: 'category',
                    header: t('Category'),
                    className: 'tv-quiet whitespace-nowrap',
                    cell: ({ category }) => <bdi>{categoryLabel(category, t)}</bdi>,
                  },
                ]}
                selected={ticked}
                onSelect={setChanged}
                maxHeight="18rem"
                empty={t('No results')}
              />
            </>
          )}
        </Loaded>
      )}
    </>
  );
}
