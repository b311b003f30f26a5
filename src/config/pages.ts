import type { TextKey } from '@/locale/keys'

export type Row = readonly [marks: string, name: string, title?: TextKey]

/**
 * Every screen of the app: its marks, its name in the usage events and, where the title is always the same, the key of
 * that title, which is shown before the page has loaded. Marks:
 * E: `onReachBottom` is called 40 px before the end instead of 50
 * N: has no page, opening it shows a toast
 * A: opened by the app alone, not from the address line, which any other site can set
 * The comment behind a route says what the page is, since some routes mislead.
 */
export const pages = {
  'pages/landing/index': ['A', '加载页'], // start page: decides where the user goes
  'components/globalDialog/index': ['', '全局弹窗'], // a dialog with an address of its own; the app itself uses `dialogs`
  'components/schedule/index': ['', '日程', 'page.report.schedule'], // sample of a schedule card, opened by nothing
  'pages/address/search/index': ['', '地址搜索', 'page.address.search.pageTitle'], // find an address
  'pages/air-compressor/index': ['', '空压机设备'], // compressor home
  'pages/air-compressor/device-detail/index': ['', '空压机设备详情'], // one compressor
  'pages/air-compressor/device-sort/index': ['', '空压机设备排序', 'pages.water.device.sort'], // order of the compressors
  'pages/air-compressor/fault-detail/index': ['', '空压机故障详情', 'page.fault.detail.title'], // one fault
  'pages/air-compressor/fault-diagnosis/index': ['', '空压机故障诊断'], // fault diagnosis
  'pages/air-compressor/healthReport/index': ['', '空压机健康报告', 'page.water.healthReport'], // health reports
  'pages/air-compressor/healthReport/reportPage': ['', '空压机健康报告'], // one health report
  'pages/air-compressor/select-params/index': ['', '空压机参数选择', 'pages.water.faultDetail.checkParams'], // choose the values shown
  'pages/air-compressor/warning-detail/index': ['', '空压机预警详情', 'page.fault.detail.title'], // one warning
  'pages/auth/apply': ['', '申请权限'], // apply for a company's certificate or for a project
  'pages/auth/apply-default': ['', '申请权限', 'page.user.zefDevice'], // apply, first step
  'pages/auth/apply-wait': ['', '申请权限', 'page.user.zefDevice'], // application under review
  'pages/demo/index': ['', 'demo'], // the demo application, a web page of its own
  'pages/device/index': ['', '设备列表'], // units of a project (older list)
  'pages/device/checkDevice/index': ['', '设备管理'], // choose units
  'pages/device/features/device-edit/img-edit': ['', '设备编辑图片', 'page.device.edit.deviceImg'], // pictures of a unit
  'pages/device/features/index': ['', '设备详情', 'page.device.detail'], // one unit
  'pages/device/group/index': ['', '设备分组'], // move units to a group
  'pages/device/history/index': ['', '设备历史'], // history of a unit
  'pages/energyVIsual/index': ['', '能耗可视化', 'page.zef.energy.title'], // energy in pictures
  'pages/energyVIsual/fullIndex': ['', '能耗可视化'], // energy in pictures, full screen
  'pages/fault/index': ['', '故障'], // compressor faults tab
  'pages/fault/fault-detail/index': ['', '故障详情', 'page.fault.detail.title'], // one fault
  'pages/fault/history-fault/index': ['', '故障历史', 'page.fault.history'], // past faults
  'pages/fault/real-time-fault/index': ['', '故障实时告警', 'page.fault.realTime'], // present faults
  'pages/fcu/batch-control/index': ['', '', 'page.home.remoteControl'], // control many fan-coils
  'pages/fcu/device-batch/index': ['', '', 'page.home.remoteControl'], // choose fan-coils
  'pages/fcu/device-info/index': ['', '', 'page.device.detail'], // one fan-coil
  'pages/fcu/device/index': ['', ''], // fan-coil list tab
  'pages/fcu/event/fault-detail': ['', '', 'page.fault.detail.title'], // one fault
  'pages/fcu/event/history-fault': ['', '', 'pages.zef-event.index.历史报修记录'], // past faults
  'pages/fcu/event/index': ['', '', 'page.home.eventCenter'], // fan-coil events
  'pages/fcu/event/system-message-detail': ['', '', 'page.zef.warning.detail.title'], // one message
  'pages/fcu/group/index': ['', ''], // fan-coil groups
  'pages/fcu/home/index': ['', ''], // fan-coil home
  'pages/fcu/repair/index': ['', '', 'page.repair.order'], // order a repair
  'pages/fcu/report-list/index': ['E', '', 'page.home.report'], // task log of the fan-coils
  'pages/fcu/schedule-detail/index': ['', ''], // one schedule
  'pages/fcu/schedule/index': ['', '', 'page.report.schedule'], // fan-coil schedules
  'pages/fcu/search-history/index': ['', ''], // find a fan-coil
  'pages/fcu/single-control/index': ['', ''], // control one fan-coil
  'pages/fcu/task-detail/index': ['', '', 'page.task.detail.title'], // one task of fan-coils
  'pages/fcu/topology/index': ['', ''], // fan-coils by system
  'pages/flow-manage/index': ['', '流量管理', 'page.flow.query'], // data volume of the SIM cards
  'pages/forget-passwd/index': ['', '忘记密码'], // set a new password
  'pages/gpt-chat/index': ['', 'GPT聊天', 'page.chat.title'], // assistant
  'pages/guide/air-compressor/step1': ['', '空压机引导步骤1'], // compressor guide
  'pages/guide/heatpump/index': ['', '热泵引导'], // heat pump guide
  'pages/guide/helper/step1': ['', '引导步骤1'], // guided tour of the demo
  'pages/guide/helper/step2': ['', '引导步骤2'], // guided tour of the demo, second step
  'pages/guide/quickControl/index': ['', '快速控制指引'], // shortcut guide
  'pages/guide/water/step1': ['', '水机引导步骤1'], // chiller guide
  'pages/heatPump/index': ['', '热泵首页'], // heat pump home
  'pages/heatPump-device/index': ['', '热泵设备'], // heat pump list tab
  'pages/heatPump-device-batch/index': ['', '热泵设备批量控制', 'page.home.remoteControl'], // choose heat pumps
  'pages/heatpump-fault/fault-detail/index': ['', '热泵故障详情', 'page.fault.detail.title'], // one fault
  'pages/heatpump-fault/real-time-fault/index': ['', '热泵故障实时告警', 'pages.water-fault.faultList'], // present faults
  'pages/heatpump-fault/repairForm/customerMap': ['', '热泵维修客户地图', 'page.repair.address'], // place of the repair on a map
  'pages/heatpump-fault/repairForm/index': ['', '热泵维修', 'page.repair.order'], // order a repair
  'pages/heatpump-fault-notify/index': ['', '热泵故障告警', 'page.user.faultNotify'], // who is told of faults
  'pages/heatPump-instruct/index': ['', '热泵控制', 'page.schedule.instruct.pageTitle'], // commands of a schedule
  'pages/heatpump-remote-control/index': ['', '热泵远程控制分组', 'page.home.remoteControl'], // heat pumps by group
  'pages/heatpump-remote-control/control/hotWater': ['', '热泵远程控制热水'], // control hot water
  'pages/heatpump-remote-control/control/index': ['', '热泵远程控制'], // control heat pumps
  'pages/heatpump-remote-control/group/index': ['', '热泵远程控制分组'], // heat pump partitions
  'pages/heatpump-reports/report-list/index': ['E', '热泵任务列表', 'page.heatpump.reportList'], // task log of the heat pumps
  'pages/heatpump-reports/task-detail/index': ['', '热泵任务详情', 'page.heatpump.logDetail'], // one task of heat pumps
  'pages/heatPump-schedule/index': ['', '热泵日程', 'page.schedule.home'], // heat pump schedules
  'pages/heatPump-schedule/create/index': ['', '热泵日程创建'], // new schedule
  'pages/heatPump-schedule-detail/index': ['', '热泵日程详情'], // one schedule
  'pages/heatPump-schedule-timeline/index': ['', '热泵设备选择', 'page.report.schedule'], // schedules on a time line
  'pages/heatPump-select-devices/index': ['', '热泵设备选择', 'page.heatpump.schedule.controlDevice'], // choose heat pumps for a schedule
  'pages/heatPumpDevice/features/index': ['', '热泵设备详情', 'page.device.detail'], // one heat pump
  'pages/heatPumpDevice/group/index': ['', '热泵分组', 'page.heatpump.device.transformArea'], // move heat pumps to a partition
  'pages/heatPumpDevice/history/index': ['', '热泵设备历史'], // history of a heat pump
  'pages/heatPumpDevice/sub-device-list/index': ['', '热泵设备子设备列表', 'page.heatpump.subdevicelist'], // modules of a heat pump
  'pages/help/index': ['', '帮助'], // help
  'pages/home/index': ['', '首页'], // older project home
  'pages/information-edit/index': ['', '信息编辑', 'powerPlant.form'], // data of an enterprise for the power plant
  'pages/information-edit/telephone-number': ['', '电话号码编辑', 'powerPlant.findAccount'], // where to find the number of an electricity account
  'pages/landing/index2': ['', '加载页'], // straight to the home of the last kind, opened by nothing
  'pages/lift/index': ['', '电梯首页'], // lift home
  'pages/lift/batch': ['', '电梯批量控制', 'page.home.remoteControl'], // choose lift cars
  'pages/lift/control': ['', '电梯控制', 'page.home.remoteControl'], // control the air of lift cars
  'pages/lift/detail/index': ['', '电梯详情'], // one lift
  'pages/lift/device': ['', '电梯设备'], // lift list tab
  'pages/lift/event/index': ['', '电梯事件', 'page.home.eventCenter'], // lift events
  'pages/lift/plan/index': ['', '电梯计划', 'page.lift.plan.title'], // yearly inspections
  'pages/lift/service/index': ['', '电梯服务', 'page.user.sevices'], // lift service
  'pages/login/index': ['', '登录'], // sign in, domestic
  'pages/login/check-code': ['', '验证码登录'], // enter the code
  'pages/login/code-login': ['', '验证码登录'], // sign in by code
  'pages/login/index_en': ['', '英文登录'], // sign in, overseas
  'pages/manage-role/index': ['', '角色管理', 'page.permission.roleList'], // roles
  'pages/member-manage/index': ['', '成员管理'], // members
  'pages/members-search/index': ['', '成员搜索'], // find a member
  'pages/messageNotification/index': ['', '消息通知', 'page.message.notification'], // message settings
  'pages/notification/index': ['', '通知', 'page.notification.settings'], // who is told of tasks of the grid, and how
  'pages/permission/index': ['', '权限管理', 'page.user.permission'], // rights of a role
  'pages/policy-document/index': ['', '隐私文档', 'page.virtualFactory.Policydocument'], // policy documents
  'pages/project-list/index': ['', '项目列表'], // projects
  'pages/project-list/add-gateway': ['', '添加网关', 'page.projectList.addGateway'], // add a gateway
  'pages/project-list/add-project': ['', '添加项目', 'page.projectList.addProject.projectInfo'], // new project
  'pages/project-list/add-user': ['', '添加用户', 'page.projectList.addProject.notificationSetting'], // add a user
  'pages/project-list/gateway-list': ['', '网关列表', 'page.projectList.addProject.gatewayInfo'], // gateways
  'pages/register/index': ['', '注册'], // sign up
  'pages/register/account': ['', '注册'], // sign up, account
  'pages/register/account_en': ['', '英文注册'], // sign up, overseas
  'pages/register/country-list': ['', '国家列表', 'page.register.location.selectCountry'], // choose a country
  'pages/register/register': ['', '注册', 'page.login.register'], // sign up, company
  'pages/remote-control/index': ['', '远程控制', 'page.home.remoteControl'], // units by group
  'pages/remote-control/batchControl/index': ['', '远程批量控制', 'page.home.remoteControl'], // control many units
  'pages/remote-control/control/index': ['', '远程控制'], // control units of a group
  'pages/remote-control/group/index': ['', '远程控制分组', 'page.schedule.create.selectDevice'], // control groups
  'pages/remote-control/notUse/index': ['', '远程控制不使用'], // out of use, leads to pages/remote-control/index
  'pages/repair/index': ['', '维修', 'page.repair.order'], // order a repair
  'pages/repair/lift': ['', '电梯维修', 'page.repair.order'], // order a lift repair
  'pages/reports/report-list/index': ['E', '报告列表', 'page.report.pageTitle'], // task log
  'pages/reports/task-detail/index': ['', '任务详情', 'page.task.detail.title'], // one task of indoor units or lifts
  'pages/respons-task/index': ['', '响应任务', 'page.virtualFactory.Responding.tasks'], // response tasks of the grid
  'pages/respons-task/taskDetail': ['', '响应任务详情', 'page.virtualFactory.Response.details'], // one response task
  'pages/response-device/index': ['', '响应设备', 'page.virtualFactory.Response.device'], // electricity accounts with their responding units
  'pages/response-device/response-item': ['', '响应设备详情'], // responding units of one account
  'pages/schedule/create/index': ['', '日程创建', 'page.schedule.create.detail'], // one schedule, to look at and switch (older)
  'pages/schedule/home/index': ['', '日程首页', 'page.report.schedule'], // schedule calendar
  'pages/schedule/instruct/index': ['', '日程控制', 'page.schedule.instruct.pageTitle'], // commands of a schedule
  'pages/schedule/step/index': ['', '日程步骤'], // make, change or copy a schedule (older)
  'pages/schedule-timeline/index': ['', '日程时间线', 'page.report.schedule'], // schedules on a time line
  'pages/selected-devices/index': ['', '设备选择'], // units chosen
  'pages/shortcuts/index': ['', '快捷方式', 'page.shortcuts.management'], // shortcuts
  'pages/shortcuts-detail/index': ['', '快捷方式详情', 'page.shortcuts.detail'], // one shortcut
  'pages/shortcuts-detail/create/index': ['', '快捷方式创建'], // write a shortcut, a new one or an old one
  'pages/shortcuts-instruct/index': ['', '快捷方式控制', 'page.shortcuts.instruct.pageTitle'], // commands of a shortcut
  'pages/subsidy-details/index': ['', '补贴详情', 'page.subsidy.details'], // subsidies
  'pages/subsidy-details/description': ['', '补贴详情', 'page.subsidy.usage'], // how subsidies are worked out
  'pages/test/index': ['', '测试'], // every component, to try out
  'pages/user/index': ['', '用户中心'], // "Me" tab
  'pages/user/about/index': ['', '用户关于', 'page.user.about'], // about
  'pages/user/account/index': ['', '用户账户', 'page.user.accountAndSafe'], // own account
  'pages/user/afterSaleHelper/confirmPage/index': ['', '售后帮助确认页', 'page.user.afterService'], // after-sale contact, consent
  'pages/user/afterSaleHelper/index': ['', '用户售后助手', 'page.user.afterService'], // after-sale contacts
  'pages/user/destory/index': ['', '用户销户', 'page.user.destroyAccount'], // close the account
  'pages/user/packet/index': ['N', '用户卡包'], // cards
  'pages/user/protocol/detail': ['', '用户协议'], // one agreement
  'pages/user/protocol/history': ['', '用户协议历史', 'page.user.historyVersion'], // past agreements
  'pages/user/setting/group-template/index': ['', '用户分组模板', 'page.group.manage'], // names of the group levels
  'pages/user/setting/index': ['', '用户设置', 'page.user.setting'], // settings
  'pages/user/setting/lang-setting/index': ['', '用户语言设置', 'page.user.setting.language'], // language
  'pages/user/tenant/index': ['', '租户管理'], // switch tenant
  'pages/virtual-factory/index': ['', '虚拟电厂首页', 'page.virtualFactory.navbartitle'], // virtual power plant home
  'pages/virtual-factory/enterprise-detail/index': ['', '虚拟电厂企业详情', 'page.enterprise.details'], // one enterprise
  'pages/virtual-factory/group/index': ['', '虚拟电厂分组'], // unit groups of the power plant
  'pages/virtualGuide/step1': ['', '虚拟电厂引导步骤1'], // power plant guide
  'pages/water/index': ['', '水机首页'], // chiller home
  'pages/water/device-control/index': ['', '水机设备控制'], // control a chiller
  'pages/water/device-detail/index': ['', '水机设备详情'], // one chiller
  'pages/water/device-sort/index': ['', '水机设备排序', 'pages.water.device.sort'], // order of the chillers
  'pages/water/fault-detail/index': ['', '水机故障详情', 'page.fault.detail.title'], // one fault
  'pages/water/fault-diagnosis/index': ['', '故障诊断', 'pages.water.detail.faultDiagnosis'], // fault diagnosis
  'pages/water/flow-manage/index': ['', '流量管理', 'page.flow.query'], // data volume
  'pages/water/healthReport/index': ['', '水机健康报告', 'page.water.healthReport'], // health reports
  'pages/water/healthReport/reportPage': ['', '水机健康报告'], // one health report
  'pages/water/running-log-detail/index': ['', '水机运行日志详情', 'page.task.detail.title'], // one entry of the running log
  'pages/water/running-log/index': ['E', '水机运行日志', 'page.report.pageTitle'], // running log
  'pages/water/select-params/index': ['', '水机参数选择', 'pages.water.faultDetail.checkParams'], // choose the values shown
  'pages/water/select-type/index': ['', '水机类型选择'], // choose the kind of equipment
  'pages/water/warning-detail/index': ['', '水机预警详情', 'page.fault.detail.title'], // one warning
  'pages/water-fault/index': ['', '水机故障诊断'], // chiller faults tab
  'pages/wb-layout/index': ['A', '布局'], // document behind an agreement link
  'pages/web-view/common': ['A', 'web-view'], // any web page
  'pages/web-view/service': ['', '服务', 'page.home.service'], // customer service
  'pages/zir-device/index': ['', '项目集设备列表'], // integrated project: list tab
  'pages/zir-schedule/index': ['', '项目集日程', 'page.report.schedule'], // integrated project: schedules
  'pages/zir-schedule-detail/index': ['', '项目集日程详情'], // integrated project: one schedule
  'pages/zef/index': ['', '氟机首页'], // ZEF operation home
  'pages/zef-batch-control/index': ['', '氟机设备批量控制', 'page.home.remoteControl'], // control many units
  'pages/zef-device/index': ['', '氟机设备列表'], // ZEF list tab
  'pages/zef-device-batch/index': ['', '氟机设备批量控制', 'page.home.remoteControl'], // choose units
  'pages/zef-device-notWork/index': ['', '氟机设备不使用'], // out of use, leads to the ZEF list tab
  'pages/zef-energy/index': ['', '氟机能耗', 'page.zef.energy.title'], // energy
  'pages/zef-energy-detail/index': ['', '氟机能耗详情', 'page.zef.energy.title'], // energy in detail
  'pages/zef-energy-full/index': ['', '氟机能耗主页'], // energy, full screen
  'pages/zef-energy-main/index': ['', '氟机能耗主页'], // energy tab
  'pages/zef-energy-nh/index': ['', '氟机能耗主页', 'page.zef.energy.title'], // energy of the energy home
  'pages/zef-energy-report/index': ['', '氟机能耗报告'], // energy report
  'pages/zef-energy-suggestion/index': ['', '氟机能耗建议'], // energy advice
  'pages/zef-energy-waste/index': ['', '氟机能耗详情', 'pages.zef-energy-waste.index.节能潜力统计'], // wasted energy
  'pages/zef-energy-waste-info/index': ['', '氟机浪费能耗详情'], // wasted energy in detail
  'pages/zef-energy2/index': ['', '氟机能耗主页', 'page.zef.energy.title'], // energy, second form
  'pages/zef-event/index': ['', '氟机事件列表', 'page.home.eventCenter'], // ZEF events
  'pages/zef-event/history-fault': ['', '氟机事件历史', 'pages.zef-event.index.历史报修记录'], // past faults
  'pages/zef-event/system-message-detail': ['', '氟机事件详情', 'page.zef.warning.detail.title'], // one message
  'pages/zef-group/index': ['', '氟机分组', 'page.group.manage'], // unit groups
  'pages/zef-nh/index': ['', '氟机能耗首页'], // ZEF energy home
  'pages/zef-nh-setting/index': ['', '氟机能耗首页设置', 'page.zefnh.节能策略配置'], // settings of the energy home
  'pages/zef-schedule/index': ['', '氟机日程', 'page.report.schedule'], // ZEF schedules
  'pages/zef-schedule-detail/index': ['', '氟机日程详情'], // one schedule
  'pages/zef-search-history/index': ['', '氟机搜索历史'], // find a unit
  'pages/zef-single-control/index': ['', '氟机单设备控制'], // control one unit
  'pages/zef-topology/index': ['', '氟机拓扑'], // units by system
} satisfies Record<string, Row>

export type Route = keyof typeof pages

export const isRoute = (path: string): path is Route => Object.hasOwn(pages, path)
