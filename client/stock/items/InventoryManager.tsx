import { FileUp, Plus, ReceiptText } from 'lucide-react';
import { useState } from 'react';
import { useLang } from '../../i18n/language';
import { Button } from '../../ui/Button';
import { Page } from '../../ui/Page';
import { InventoryImportPanel } from './InventoryImportPanel';
import { NewStockItemsDialog } from './NewStockItemsDialog';
import { StockInvoiceForm } from './StockInvoiceForm';
import { StockRecords } from './StockRecords';
import { useStockRecords } from './useStockRecords';

const highlighted = (shown: boolean) => (shown ? 'text-accent-text' : undefined);

/** What the shop keeps in stock, and the quick ways to put more into it. */
export function InventoryManager() {
  const { t } = useLang();
  const records = useStockRecords();
  const [importing, setImporting] = useState(false);
  // Folded away it keeps its lines; until it is first opened it asks for nothing.
  const [invoice, setInvoice] = useState<'open' | 'folded'>();
  const [declaring, setDeclaring] = useState(false);
  return (
    <Page
      title={t('Inventory Management')}
      description={t('Accurately record supplier invoices and manipulate physical stock instantly.')}
      actions={
        <>
          <Button
            icon={FileUp}
            aria-expanded={importing}
            className={highlighted(importing)}
            onClick={() => setImporting(!importing)}
          >
            {t('Import Inventory')}
          </Button>
          <Button
            icon={ReceiptText}
            aria-expanded={invoice === 'open'}
            className={highlighted(invoice === 'open')}
            onClick={() => setInvoice(invoice === 'open' ? 'folded' : 'open')}
          >
            {t('Record New Invoice')}
          </Button>
          <Button kind="primary" icon={Plus} onClick={() => setDeclaring(true)}>
            {t('New stock items')}
          </Button>
        </>
      }
    >
      {importing && <InventoryImportPanel onImported={records.refresh} />}
      {invoice && (
        <div hidden={invoice === 'folded'}>
          <StockInvoiceForm onRecorded={records.refresh} />
        </div>
      )}
      <StockRecords records={records} />
      {declaring && (
        <NewStockItemsDialog
          categories={records.categories}
          onDone={records.refresh}
          onClose={() => setDeclaring(false)}
        />
      )}
    </Page>
  );
}
