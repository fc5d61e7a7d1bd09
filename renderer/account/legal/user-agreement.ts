export const USER_AGREEMENT_TEXT = `Nimbrel用户服务协议

更新日期：2027年1月1日
生效日期：2027年1月1日

一、协议的范围
1.1 本协议是您与 Nimbrel 运营方（下称“我们”）之间关于使用 Nimbrel 的约定。
1.2 勾选同意并登录，即表示您已阅读并接受本协议。不同意的，请不要使用。

二、服务内容
2.1 Nimbrel 帮助您制作短视频：整理素材、编辑脚本与时间线、批量混剪、配音和导出成片。
2.2 导出在您的电脑上完成；云盘、语音识别和 AI 功能需要联网。

三、注册
3.1 手机号首次通过验证，或微信首次授权登录时，会自动创建账号和一个企业。
3.2 未满 18 周岁的，请在监护人同意后使用。

四、登录与账号安全
4.1 请保管好手机、微信和验证码，不要把验证码告诉他人。
4.2 主账号可以邀请、停用和移出子账号，并对企业内的使用负责。
4.3 发现账号被他人使用时，请尽快退出登录，并通过第十四章的方式告诉我们。

五、您的行为
5.1 请遵守法律和内容发布平台的规则，不制作违法、侵权、欺诈或侵害他人隐私的内容。
5.2 请勿攻击、破解本服务，或绕过它的限制。

六、您的内容
6.1 您上传的素材和制作的成片归您或原权利人所有。
6.2 您仅授权我们为提供服务而存储、处理和传输这些内容。
6.3 使用他人的视频、音乐、肖像或声音前，请先取得许可。通过分享链接获取的视频也不例外。

七、AI 功能
7.1 AI 生成的文字、图片、声音和视频可能有误，发布前请自行核对。
7.2 只能克隆您本人的声音，或已明确许可您的人的声音。
7.3 发布 AI 生成的内容时，请按法律和平台的要求标明。

八、隐私
8.1 我们怎样处理个人信息，写在《隐私政策》中。

九、责任
9.1 我们尽力保证服务稳定，但无法保证永不中断。重要的素材和成片，请自行另存一份。
9.2 因您的内容或违反本协议的行为造成的损失，由您承担。
9.3 法律规定不能免除的责任，本协议不予免除。

十、服务的变更
10.1 我们可能增加、调整或停止某项功能。影响较大的变更会提前告知。

十一、服务的终止
11.1 主账号可以在“我的团队”中注销。注销会删除企业的全部成员和云盘数据，且不可恢复。
11.2 严重违反本协议的，我们可以停用账号，并说明原因。

十二、通知
12.1 我们通过应用内的提示或您绑定的手机号通知您。

十三、适用法律与争议
13.1 本协议适用中华人民共和国大陆地区法律。
13.2 发生争议先协商；协商不成的，可向有管辖权的人民法院起诉。

十四、其他与联系方式
14.1 某一条款无效，不影响其他条款。
14.2 有问题或投诉，请在应用左下角的“设置”中选择“反馈问题或建议”。`

export const USER_AGREEMENT_ENGLISH = `Nimbrel Terms of Service

Updated: 1 January 2027
In force from: 1 January 2027

1. What these terms cover
1.1 They are the agreement between you and the operator of Nimbrel (“we”) on the use of Nimbrel.
1.2 By ticking the box and signing in you accept them. If you disagree, please do not use Nimbrel.

2. The service
2.1 Nimbrel helps you make short videos: sorting material, editing scripts and timelines, mixing in batches, voice-over and export.
2.2 Films are rendered on your computer. The cloud drive, speech recognition and the AI features need a connection.

3. Registration
3.1 The first verified sign-in with a phone number or with WeChat creates an account and a company.
3.2 If you are under 18, please use Nimbrel only with the consent of a guardian.

4. Signing in and keeping your account safe
4.1 Look after your phone, your WeChat account and your codes. Never pass a code on.
4.2 The owner of a company can invite, disable and remove sub-accounts, and answers for what happens in it.
4.3 If someone else uses your account, sign out at once and tell us as described in chapter 14.

5. Your conduct
5.1 Keep to the law and to the rules of the platforms on which you publish. Make nothing that is illegal, fraudulent, or that violates the rights or the privacy of others.
5.2 Do not attack the service, break into it or get round its limits.

6. Your content
6.1 What you upload and make belongs to you or to its original owners.
6.2 You allow us to store, process and transfer it only as far as the service needs.
6.3 Get permission before you use the videos, music, likeness or voice of others. This also holds for videos fetched through a share link.

7. AI features
7.1 Texts, pictures, voices and videos made by AI can be wrong. Check them before you publish.
7.2 Clone only your own voice, or that of someone who has clearly allowed it.
7.3 Mark content made by AI where the law or the platform asks for it.

8. Privacy
8.1 The Privacy Policy says how we handle personal data.

9. Liability
9.1 We do our best to keep the service running but cannot promise that it never fails. Keep your own copy of important material and films.
9.2 You answer for damage caused by your content or by breaking these terms.
9.3 Nothing here excludes a liability that the law does not allow to be excluded.

10. Changes to the service
10.1 We may add, change or end features, and announce changes that affect you much.

11. End of the service
11.1 The owner can close the account under “My team”. This deletes all members and all files of the company's cloud drive, for good.
11.2 We may disable accounts that seriously break these terms, and say why.

12. Notices
12.1 We reach you through messages in the application or through your phone number.

13. Law and disputes
13.1 The law of mainland China applies.
13.2 We first try to settle a dispute together. If that fails, it can be brought before the competent people's court.

14. Other terms and contact
14.1 If one term is void, the others stay in force.
14.2 For questions and complaints, open the settings at the lower left of the application and choose the feedback form.`
