export const PRIVACY_POLICY_TEXT = `Nimbrel隐私政策

更新日期：2027年1月1日
生效日期：2027年1月1日

本政策由 Nimbrel 运营方（下称“我们”）制定，说明使用 Nimbrel 时哪些信息会被处理、为什么处理，以及您能做什么。

一、定义
1.1 个人信息：能够识别您的信息，例如手机号、微信昵称和头像。
1.2 内容：您上传或制作的视频、图片、声音和文字。

二、收集和使用
2.1 登录：手机号和验证码，或微信授权后提供的昵称和头像，用来确认是您本人。
2.2 团队：昵称、企业名称、成员及其状态，供同一企业的成员查看。
2.3 内容：您上传到云盘的素材，以及保存的脚本和时间线。压缩、转码和导出在您的电脑上完成。
2.4 语音识别、AI 写作、图片生成、配音和声音克隆：您为此提交的文字、图片、声音或视频。部分文字和图片会先做内容安全检查。
2.5 问题反馈：您填写的描述和截图，以及最近几天的运行日志。日志只在您提交反馈时发送。
2.6 我们不收集通讯录和位置，不投放广告，也不跟踪您在其他应用中的行为。

三、Cookie 和同类技术
3.1 微信登录页的 Cookie 单独保存在您的电脑上，退出登录时清除。
3.2 读取分享链接时，应用会在后台打开视频平台的公开页面，该平台的 Cookie 保存在您的电脑上。
3.3 语言等设置也保存在您的电脑上。

四、委托处理、共享、转让与公开披露
4.1 短信、微信登录、云存储、内容检查和 AI 功能由合作的服务商协助提供，他们只得到完成该项工作所需的信息。
4.2 我们不出售您的信息，不公开披露，也不向他人转让，法律要求的除外。

五、存储与保护
5.1 账号信息和云盘内容保存到您删除或注销为止。
5.2 您的电脑上保存：加密的登录凭证，最近 3 天的日志，以及素材缓存（7 天未使用即清理）。
5.3 没有绝对安全的系统。发生影响您的安全事件时，我们会告知您。

六、您的权利
6.1 您可以在“我的团队”中查看账号信息，在云盘中下载和删除内容。昵称和手机号由主账号在那里更正。
6.2 子账号可以退出企业；主账号可以注销，企业的成员和云盘数据会随之删除。
6.3 其他请求请通过第十章的方式提出。

七、未成年人
7.1 Nimbrel 面向成年的创作者。未成年人请在监护人同意后使用。

八、他方服务与外部链接
8.1 微信、视频平台和其他网站按各自的政策处理信息，请以它们的说明为准。

九、政策更新
9.1 本政策有重要变化时，我们会在应用内告知，并更新上面的日期。

十、联系我们
10.1 个人信息处理者：Nimbrel 运营方。产品：Nimbrel。
10.2 请在应用左下角的“设置”中选择“反馈问题或建议”。`

export const PRIVACY_POLICY_ENGLISH = `Nimbrel Privacy Policy

Updated: 1 January 2027
In force from: 1 January 2027

This policy is made by the operator of Nimbrel (“we”). It says what data is handled when you use Nimbrel, why, and what you can do about it.

1. Terms
1.1 Personal data: whatever identifies you, such as your phone number or your WeChat name and picture.
1.2 Content: the videos, pictures, sounds and texts that you upload or make.

2. What we collect and what for
2.1 Signing in: your phone number and the code, or the name and picture that WeChat passes on with your consent, to know that it is you.
2.2 Team: nicknames, the company's name, its members and their status, shown to members of the same company.
2.3 Content: the material that you upload to the cloud drive, and the scripts and timelines that you save. Compression, conversion and export happen on your computer.
2.4 Speech recognition, AI writing, pictures, voice-over and voice cloning: the texts, pictures, sounds or videos that you submit for them. Some texts and pictures are first checked for forbidden content.
2.5 Feedback: your description and screenshots, with the logs of the last few days. Logs are sent only when you submit feedback.
2.6 We do not collect contacts or your location, show no advertising and do not follow what you do in other applications.

3. Cookies and similar techniques
3.1 The cookies of the WeChat sign-in page are kept apart on your computer and deleted when you sign out.
3.2 To read a share link, the application opens the video platform's public page in the background. That platform's cookies stay on your computer.
3.3 Settings such as the language stay on your computer as well.

4. Who else gets data
4.1 Text messages, WeChat sign-in, cloud storage, content checks and AI features are provided with the help of partners. Each gets only what its task needs.
4.2 We do not sell, publish or hand over your data, unless the law requires it.

5. Storage and protection
5.1 Account data and the content of the cloud drive are kept until you delete them or close the account.
5.2 Your computer keeps your encrypted sign-in, the logs of the last 3 days, and cached material, which goes after 7 days without use.
5.3 No system is perfectly safe. If an incident affects you, we tell you.

6. Your rights
6.1 “My team” shows the data of your account, and the cloud drive lets you download and delete your content. The owner corrects nicknames and the phone number under “My team”.
6.2 Sub-accounts can leave a company. The owner can close the account, which deletes the company's members and its cloud drive.
6.3 For anything else, contact us as described in chapter 10.

7. Minors
7.1 Nimbrel is made for adults. Minors should use it only with the consent of a guardian.

8. Services of others and outside links
8.1 WeChat, video platforms and other sites handle data under their own policies.

9. Changes to this policy
9.1 We announce important changes in the application and update the dates above.

10. Contact
10.1 Responsible for personal data: the operator of Nimbrel. Product: Nimbrel.
10.2 Open the settings at the lower left of the application and choose the feedback form.`
