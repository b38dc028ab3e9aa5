import { CalendarPlus, Package, Users } from 'lucide-react';
import { Navigate, useLocation, useNavigate } from 'react-router';
import { Page } from '../ui/Page';
import { Tabs } from '../ui/Tabs';
import { AssignPage } from './AssignPage';
import { PlansPage } from './PlansPage';
import { SubscribersPage } from './SubscribersPage';

const TABS = [
  { value: '/admin/subscriptions/subscribers', label: 'المشتركون', icon: Users, Content: SubscribersPage },
  { value: '/admin/subscriptions/plans', label: 'الباقات', icon: Package, Content: PlansPage },
  { value: '/admin/subscriptions/assign', label: 'إسناد اشتراك', icon: CalendarPlus, Content: AssignPage },
] as const;

export function SubscriptionsLayout() {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const tab = TABS.find(({ value }) => pathname.startsWith(value));
  if (!tab) return <Navigate to={TABS[0].value} replace />;
  return (
    <div dir="rtl" lang="ar" className="grid grid-cols-1 gap-4">
      <Page title="الاشتراكات" description="إدارة باقات الوجبات والمشتركين وأرصدتهم.">
        <Tabs dir="rtl" label="الاشتراكات" tabs={TABS} value={tab.value} onChange={navigate}>
          <div className="grid grid-cols-1 gap-4">
            <tab.Content />
          </div>
        </Tabs>
      </Page>
    </div>
  );
}
